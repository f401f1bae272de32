#pragma once
#include "ai/HumanFactsManager.h"
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"
#include "engine/render/Material.h"
#include "flow/records/MetagameProgress.h"

namespace tarnwick
{

class CentauriStationScene;
class Character;

/// Stages the station beside the arena in the second chapter: its first appearance with the emperor's speech, the
/// harvest that begins afterwards, the counter of harvested humans, and the end of the station.
class CentauriStationCinematicManager : public Singleton<CentauriStationCinematicManager>
{
public:
    Ref<CentauriStationScene> SceneTemplate;
    /// The large screen in front of the emperor's throne, and how it drops into place.
    Ref<Object> ThroneTV;
    Vector3 ThroneTVFallOffset;
    TweenHash ThroneTVMoveHash;
    /// Seconds after the start of the first speech.
    float JetpackBotSpawnTime = 0;
    std::vector<HumanHarvestRate> HarvestRates;
    std::shared_ptr<Material> CentauriTVMaterial;
    /// Seconds that the level's pillars take to rise: the first time, and once the station has been seen before.
    float PillarFirstMoveTime = 0, PillarSeenMoveTime = 0;

    static void Describe(TypeOf<CentauriStationCinematicManager>& type);
    void Initialize();

    /// Updates the station, the harvest and the throne screen to the current progress of the story.
    void RefreshAlphaCentauriVisibility();
    void AnimateThroneTVIn();
    /// Also means that the second human has escaped.
    void ExplodeStation();
    bool IsHarvestingActive() const { return _isHarvestingActive; }
    /// Null while the story is elsewhere.
    CentauriStationScene* GetScene() const { return _centauriStationScene; }

    void OnFrame() override;

private:
    void createScene();
    void refreshThroneTV();
    void onAnyLevelSpawned();
    void onLevelSpawned(MetagameProgress progressTrigger);
    void letEnemiesWait();
    void onLiftHalfwayUp();
    void onLiftArrived();
    void movePillars(float time);
    void onSpeechFinished();
    void onLevelOver();
    void startHarvest();
    void countHarvest();
    void onThroneTVLanded();

    Ref<CentauriStationScene> _centauriStationScene;
    /// True until the lift has come up to the level beside the station.
    bool _isLiftAwaited = false;
    /// True from when the emperor stands up to speak until he sits down again.
    bool _isSpeechDue = false;
    /// The enemies of that level that no zone wakes.
    std::vector<Ref<Character>> _enemyCharacters;
    int _harvestIndex = 0;
    bool _isHarvestingActive = false;
    double _lastHarvestTime = 0;
};

} // namespace tarnwick
