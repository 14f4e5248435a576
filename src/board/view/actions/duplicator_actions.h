#pragma once

#include <vector>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/actions/claim_flight.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/views/duplicator_effect_component.h"

// How pieces give copies away that count for the level's objectives.
namespace Velmora::Grid::GridViewActions {

// Copies come out of one piece while its clip plays, and then fly to their counters together.
class DuplicatedFlights : public EntityViewAction<> {
public:
    ~DuplicatedFlights() override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

protected:
    DuplicatedFlights(PlaybackContext& board, GridEntityPtr duplicator,
                      std::shared_ptr<const GridResolutionStage> stage);
    virtual void CreateCopies() = 0;
    // Of a piece, or of the mark that it carries.
    void AddCopy(const GridEntity& entity, NumericID objectiveID, bool isMark = false);

    std::shared_ptr<const GridResolutionStage> m_stage;
    engine::Ref<DuplicatorEffectComponent> m_duplicator;
    ClipRef m_clip;
    float m_delayBeforeStart = 0;

private:
    struct Copy {
        engine::Ref<engine::Object> flyer;
        NumericID objectiveID;
        float finalScale;
        engine::Ref<engine::SpriteRenderer> internalSprite;
        ClaimFlight flight;
    };
    void OnInterruptionRequested(const IGridViewAction& by);
    void StopClip();
    void Release();

    std::vector<Copy> m_copies;
    engine::ClipHandle m_playing;
    float m_elapsed = 0;
    bool m_isReleased = false;
};

// A piece that is hit on a mirror counts several times.
class DuplicateAndClaimObjective final : public DuplicatedFlights {
public:
    // Shortened when the piece also becomes part of a special token.
    DuplicateAndClaimObjective(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                               std::shared_ptr<const DuplicateAndClaimEntitiesData> duplicates, bool isShortened);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;

private:
    void CreateCopies() override;
    std::shared_ptr<const DuplicateAndClaimEntitiesData> m_duplicates;
};

// A piece that never breaks gives copies of itself away.
class ClaimPermanentCollectableSpawnsObjective final : public DuplicatedFlights {
public:
    ClaimPermanentCollectableSpawnsObjective(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                                             std::shared_ptr<const ClaimedObjectiveData> claim,
                                             std::shared_ptr<const PermanentCollectableSpawnedEntityData> spawn);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;

private:
    void CreateCopies() override;
    std::shared_ptr<const ClaimedObjectiveData> m_claim;
    std::shared_ptr<const PermanentCollectableSpawnedEntityData> m_spawn;
};

}  // namespace Velmora::Grid::GridViewActions
