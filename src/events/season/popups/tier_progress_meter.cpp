/*
 * Shows how far the player's tokens reach towards the next tier, and counts up those gained since
 * he last looked. Init has to come first and draws the amount seen last, so that
 * PlayTierProgressCeremony can go on from there. Both use StepFor to turn a token total into a
 * tier number, an amount and a goal.
 */
#include "events/season/popups/tier_progress_meter.h"

#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(TierProgressMeter);

namespace {

// Ends with its owner, also when he is stopped in the middle.
class LoopingSound {
public:
    LoopingSound(AudioDispatcher& audio, const std::string& eventName) : m_audio(audio), m_event(eventName) {
        audio.Play(eventName);
    }
    ~LoopingSound() { m_audio.StopSound(m_event); }
    LoopingSound(const LoopingSound&) = delete;
    LoopingSound& operator=(const LoopingSound&) = delete;

private:
    AudioDispatcher& m_audio;
    const std::string m_event;
};

}  // namespace

void TierProgressMeter::Init(SeasonPassEventData& season) {
    m_season = &season;
    if (const engine::SpriteRef icon = m_icons->FindSprite(season.ID)) m_currencyImage->SetSprite(icon);
    Show(StepFor(season.SaveData().LastSeenTokenQuantity));
}

// Behind the last tier the bar stays full, and the number goes on.
TierProgressMeter::Step TierProgressMeter::StepFor(int tokens) const {
    const int tier = m_season->CalculateTierFromTokens(tokens);
    const int next = m_season->GetNextAvailableTier(tier);
    const SeasonPassTier& from = m_season->Tiers[static_cast<std::size_t>(tier)];
    const SeasonPassTier& to = m_season->Tiers[static_cast<std::size_t>(next)];
    // If the first tier needs 100 in total and the second 250, of which 150 are its own, 180
    // tokens at index 0 give 180 - 100 = 80 of 150 towards number 2. When there is no next tier,
    // the start is 250 - 150 = 100, so 400 tokens read 300 of 150. The goal is at least 1, as
    // ShowTokens divides by it.
    const int start = next == tier ? to.TotalTokensNeeded - to.TokensNeeded : from.TotalTokensNeeded;
    return {next + 1, std::max(0, tokens - start), std::max(1, to.TokensNeeded)};
}

void TierProgressMeter::Show(const Step& step) {
    m_tierNumberText->SetText(LocalisationUtils::GetLocalisedDouble(step.nextTier));
    ShowTokens(step.current, step.total);
}

void TierProgressMeter::ShowTokens(int tokens, int total) {
    m_linearProgressController->SetProgress(engine::Clamp01(static_cast<float>(tokens) / static_cast<float>(total)));
    m_tokensText->SetText(LocalisationUtils::GetLocalisedDouble(tokens) + " / " +
                          LocalisationUtils::GetLocalisedDouble(total));
}

engine::Routine TierProgressMeter::PlayTierProgressCeremony() {
    const int tokens = m_season->Tokens().Quantity();
    // Stored before the counting starts, so a ceremony that is stopped is not repeated.
    const int seen = std::exchange(m_season->SaveData().LastSeenTokenQuantity, tokens);
    if (seen == tokens) co_return;
    m_audioDispatcher->Play(m_tierProgressOneShotAudioEvent);
    const LoopingSound counting(*m_audioDispatcher, m_tierProgressLoopingAudioEvent);
    const Step before = StepFor(seen), now = StepFor(tokens);
    int from = before.current;
    // Going from 80 of 150 to 30 of 200 in another tier counts 80 to 150, then restarts at 0 and
    // counts to 30. Tiers passed in between are not shown.
    if (now.nextTier != before.nextTier) {
        co_await CountTo(from, before.total, before.total);
        from = 0;
        Show({now.nextTier, from, now.total});
        m_tierProgressAnimator->SetTrigger("TierUpdate");
    }
    co_await CountTo(from, now.current, now.total);
}

engine::Routine TierProgressMeter::CountTo(int from, int to, int total) {
    // Each count takes half the time, so the two of a tier change fill it together. The lower
    // limit lets the loop run for at least one frame.
    const float seconds = std::max(m_collectionTime / 2, 0.001f);
    for (float time = 0; time < seconds; time += engine::Time::Delta()) {
        const float part = engine::Eased(m_progressEasing, time / seconds);
        ShowTokens(from + static_cast<int>(part * static_cast<float>(to - from)), total);
        co_await engine::NextFrame();
    }
    // The loop ends short of the full time and cuts off fractions, so the exact number is set
    // here.
    ShowTokens(to, total);
}

}  // namespace Velmora
