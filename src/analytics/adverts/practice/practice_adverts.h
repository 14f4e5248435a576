#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "analytics/adverts/ad_provider.h"
#include "analytics/adverts/practice/poster_popup.h"
#include "engine/base/ref.h"

namespace Velmora {

// The posters, and how their network behaves, so that whoever makes or tests the game can see how it copes with a real
// one.
struct PracticeAdvertsSettings {
    static constexpr const char* k_path = "Settings/PracticeAdverts";

    // Refuses: has an advert and can't show it. BreaksOff: takes it away again half-way.
    enum class Behaviour { Usual, Refuses, BreaksOff, FindsNothing, NeverAnswers, ReportsTwice };

    Behaviour behaviour = Behaviour::Usual;
    float loadingSeconds = 0.8f;
    float posterSeconds = 10;
    std::vector<Poster> posters;  // one after the other

    DESCRIBE_NESTED_ENUM(Behaviour, Usual, Refuses, BreaksOff, FindsNothing, NeverAnswers, ReportsTwice)
    DESCRIBE(PracticeAdvertsSettings, (), behaviour, loadingSeconds, posterSeconds, posters)
};

// Stands in for a network of adverts, as long as there is none: it shows posters of the village, and sells nothing.
// Also does what goes wrong with real ones.
class PracticeAdverts : public IAdProvider, public engine::Tracked {
public:
    PracticeAdverts();

    PracticeAdvertsSettings settings;

    void Initialise() override {}
    void SetGdprConsent(bool) override {}  // it knows nothing of the player
    void RequestAd(const std::string& placement) override;
    bool IsAvailable(const std::string& placement) const override;
    void ShowAd(const std::string& placement) override;

private:
    using Behaviour = PracticeAdvertsSettings::Behaviour;

    void AnswerIn(float seconds, std::function<void()> answer);
    // None when there is nowhere to hang it.
    PosterPopup* HangPoster(const std::string& placement);
    const Poster& NextPoster();
    void End(const std::string& placement, bool wasWatched);

    std::vector<std::string> m_loaded;  // places that an advert is there for
    std::optional<std::size_t> m_lastPoster;
};

}  // namespace Velmora
