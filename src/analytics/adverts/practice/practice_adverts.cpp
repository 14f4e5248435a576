/*
 * Plays a network of adverts with posters from the game's resources. RequestAd notes a placement
 * in m_loaded after the loading time, ShowAd takes it out again and hangs a popup, and the popup's
 * end comes back through End as completion and then hiding. Delayed answers go through AnswerIn,
 * while OnShow is raised inside ShowAd itself.
 */
#include "analytics/adverts/practice/practice_adverts.h"

#include <algorithm>

#include "core/animation/coroutine_utils.h"
#include "core/popups/popup_manager.h"
#include "core/popups/top_popups.h"
#include "core/utils/random_number_provider.h"
#include "engine/base/resources.h"

namespace Velmora {

PracticeAdverts::PracticeAdverts()
    : settings(*engine::Resources::Record<PracticeAdvertsSettings>(PracticeAdvertsSettings::k_path)) {}

void PracticeAdverts::RequestAd(const std::string& placement) {
    if (settings.behaviour == Behaviour::NeverAnswers) return;
    AnswerIn(settings.loadingSeconds, [this, placement] {
        // The behaviour is read when the answer is due, so a change made during loading still
        // counts. NeverAnswers is looked at only when the request is made.
        if (settings.behaviour == Behaviour::FindsNothing || settings.posters.empty())
            return OnUnavailable.Raise(placement);
        // Two requests for one placement leave a single entry, though both are answered.
        if (!IsAvailable(placement)) m_loaded.push_back(placement);
        OnAvailable.Raise(placement);
    });
}

bool PracticeAdverts::IsAvailable(const std::string& placement) const {
    return std::ranges::find(m_loaded, placement) != m_loaded.end();
}

void PracticeAdverts::ShowAd(const std::string& placement) {
    // One loaded advert serves one showing, even if it then fails to show.
    std::erase(m_loaded, placement);
    PosterPopup* poster = settings.behaviour == Behaviour::Refuses ? nullptr : HangPoster(placement);
    if (!poster) return AnswerIn(0, [this, placement] { OnShowFailure.Raise(placement); });
    OnShow.Raise(placement);
    if (settings.behaviour != Behaviour::BreaksOff) return;
    // The player may have closed the poster before half its time is over, hence the Ref and its
    // check.
    AnswerIn(settings.posterSeconds / 2, [poster = engine::Ref(poster)] {
        if (poster) poster->Dismiss();
    });
}

PosterPopup* PracticeAdverts::HangPoster(const std::string& placement) {
    PopupManager* popups = TopPopups();
    if (!popups) return nullptr;
    return popups->Push<PosterPopup>([&](PosterPopup& popup) {
        popup.Setup(NextPoster(), settings.posterSeconds, [self = engine::Ref(this), placement](bool wasWatched) {
            // The popup below comes back first.
            if (self) self->AnswerIn(0, [self, placement, wasWatched] { self->End(placement, wasWatched); });
        });
        popup.OnTouched.Add(this, [this, placement] { OnClick.Raise(placement); });
    });
}

// Who sees one a day is to know them all some day.
const Poster& PracticeAdverts::NextPoster() {
    const std::size_t count = settings.posters.size();
    // Needs at least one poster, as count is the divisor; RequestAd loads nothing while the list
    // is empty. With three posters, 2 is followed by (2 + 1) % 3 = 0.
    if (m_lastPoster) m_lastPoster = (*m_lastPoster + 1) % count;
    else m_lastPoster = static_cast<std::size_t>(RandomNumberProvider().Next(static_cast<std::int32_t>(count)));
    return settings.posters[*m_lastPoster];
}

void PracticeAdverts::End(const std::string& placement, bool wasWatched) {
    OnCompletion.Raise(placement, wasWatched);
    if (settings.behaviour == Behaviour::ReportsTwice) OnCompletion.Raise(placement, wasWatched);
    OnHide.Raise(placement);
}

void PracticeAdverts::AnswerIn(float seconds, std::function<void()> answer) {
    constexpr float k_soon = 0.001f;  // but not within the call that asks
    engine::RoutineRunner::Start(CoroutineUtils::WaitFor(std::max(seconds, k_soon), std::move(answer)), this);
}

}  // namespace Velmora
