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

/// Stages the second chapter's station beside the arena: its first sight with the emperor's speech, the harvest that
/// begins after that, with its counter, and its end.
class CentauriStationCinematicManager : public Singleton<CentauriStationCinematicManager>
{
public:
    Ref<CentauriStationScene> SceneTemplate;
    /// The great screen before the emperor's throne, and how it drops in.
    Ref<Object> ThroneTV;
    Vector3 ThroneTVFallOffset;
    TweenHash ThroneTVMoveHash;
    /// Seconds after the beginning of the first speech.
    float JetpackBotSpawnTime = 0;
    std::vector<HumanHarvestRate> HarvestRates;
    std::shared_ptr<Material> CentauriTVMaterial;
    /// Seconds in which the level's pillars rise: the first time, and whenever the station has been seen before.
    float PillarFirstMoveTime = 0, PillarSeenMoveTime = 0;

    static void Describe(TypeOf<CentauriStationCinematicManager>& type);
    void Initialize();

    /// Station, harvest and throne screen become what the story has come to.
    void RefreshAlphaCentauriVisibility();
    void AnimateThroneTVIn();
    /// The second human has then got away.
    void ExplodeStation();
    bool IsHarvestingActive() const { return _isHarvestingActive; }
    /// None while the story is elsewhere.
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
    /// The lift is still to come up to the level beside the station.
    bool _isLiftAwaited = false;
    /// The emperor has risen to speak, and has not sat down again.
    bool _isSpeechDue = false;
    /// Of that level, those whom none of its zones wakes.
    std::vector<Ref<Character>> _enemyCharacters;
    int _harvestIndex = 0;
    bool _isHarvestingActive = false;
    double _lastHarvestTime = 0;
};

} // namespace tarnwick
