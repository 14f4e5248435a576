/*
 * Holds the result of a replay as plain values, taken once when it is built. The total and the
 * overall verdict are worked out from the four parts on request, so they cannot drift away from
 * them.
 */
#pragma once

#include <string>

#include <fmt/format.h>

namespace Velmora::HiddenObject {

// What a replay has brought: four bonuses, each with the note whether it could not have been better.
class HOGScore {
public:
    // The order is combo, accuracy, hint, time, each score followed by its flag. Two swapped
    // scores would compile without a word, so callers have to keep to it.
    HOGScore(int comboBonusScore, bool isComboPerfect, int accuracyBonusScore, bool isAccuracyPerfect,
             int hintBonusScore, bool isHintPerfect, int timeBonusScore, bool isTimePerfect)
        : m_comboBonusScore(comboBonusScore),
          m_isComboPerfect(isComboPerfect),
          m_accuracyBonusScore(accuracyBonusScore),
          m_isAccuracyPerfect(isAccuracyPerfect),
          m_hintBonusScore(hintBonusScore),
          m_isHintPerfect(isHintPerfect),
          m_timeBonusScore(timeBonusScore),
          m_isTimePerfect(isTimePerfect) {}

    int ComboBonusScore() const { return m_comboBonusScore; }
    bool IsComboPerfect() const { return m_isComboPerfect; }
    int AccuracyBonusScore() const { return m_accuracyBonusScore; }
    bool IsAccuracyPerfect() const { return m_isAccuracyPerfect; }
    int HintBonusScore() const { return m_hintBonusScore; }
    bool IsHintPerfect() const { return m_isHintPerfect; }
    int TimeBonusScore() const { return m_timeBonusScore; }
    bool IsTimePerfect() const { return m_isTimePerfect; }

    // For example, 6000 for combo, 1750 for accuracy, 2000 for hints and 3800 for time make 13550.
    int Score() const { return m_comboBonusScore + m_accuracyBonusScore + m_hintBonusScore + m_timeBonusScore; }
    // One imperfect part is enough to spoil the whole, however high the total is.
    bool IsPerfect() const { return m_isComboPerfect && m_isAccuracyPerfect && m_isHintPerfect && m_isTimePerfect; }

    std::string ToString() const {
        // The word brings its own leading space, so an imperfect part leaves no gap behind its
        // number.
        const auto perfect = [](bool isPerfect) { return isPerfect ? " perfect" : ""; };
        return fmt::format(
            "<b>total:</b> {}{}\n\t<b>combo:</b> {}{}\n\t<b>accuracy:</b> {}{}\n\t<b>hint:</b> {}{}\n\t<b>time:</b> "
            "{}{}",
            Score(), perfect(IsPerfect()), m_comboBonusScore, perfect(m_isComboPerfect), m_accuracyBonusScore,
            perfect(m_isAccuracyPerfect), m_hintBonusScore, perfect(m_isHintPerfect), m_timeBonusScore,
            perfect(m_isTimePerfect));
    }

private:
    int m_comboBonusScore;
    bool m_isComboPerfect;
    int m_accuracyBonusScore;
    bool m_isAccuracyPerfect;
    int m_hintBonusScore;
    bool m_isHintPerfect;
    int m_timeBonusScore;
    bool m_isTimePerfect;
};

}  // namespace Velmora::HiddenObject
