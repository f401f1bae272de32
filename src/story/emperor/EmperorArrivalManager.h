#pragma once
#include "core/foundation/Singleton.h"
#include "flow/records/MetagameProgress.h"

namespace tarnwick
{

class Animator;
class ArenaCameraTarget;
class Character;
class CharacterModel;
class LevelEditorCinematicCamera;

/// Stages the emperor above the arena: his ship, his throne, and his arrival.
///
/// In the level where he arrives, the enemies are hidden as soon as it has loaded. The lift comes up, his section
/// descends from the ship, and he drops onto it and speaks. With his last sentence, the enemies fly down in formation,
/// and the fight begins when they land. From then on he sits there, and stands up to speak.
class EmperorArrivalManager : public Singleton<EmperorArrivalManager>
{
public:
    Ref<Object> EmperorSectionGO;
    /// "Hidden", "Revealed", "Reveal", "ThroneEnter", "ThroneBack" and "ThroneBackToFront".
    Ref<Animator> EmperorSectionAnimator;
    /// The animators of both body halves have "Falling", "Land", "SitDown", "StandUp" and "Sitting".
    Ref<CharacterModel> EmperorCharacterModel;
    Ref<Object> BattleCruiserGO, BattleCruiserHangarSpawnPoint;
    /// Seconds that they take from the hangar to the floor.
    float EnemyFallDuration = 0;
    /// The formation passes this point on its way.
    Ref<Object> SpiderMoveWayPoint;
    /// Attached to each robot. Ends by itself.
    Ref<Object> DescentVFXTemplate;
    Ref<Object> SmallLandingVFXTemplate, BigLandingVFXTemplate;
    /// The player looks at this object until the emperor falls. "Reveal" moves it.
    Ref<Object> Spectacle;
    float SecondsOfSpectacle = 0;
    /// The first films the landing from close up until he has begun to speak. The second then moves closer until he
    /// sends his guard.
    Ref<LevelEditorCinematicCamera> LandingShot, SpeechShot;
    float SecondsOfLandingShot = 0, SecondsOfSpeechShot = 0;
    /// The picture on the arena's screens while he speaks.
    Ref<ArenaCameraTarget> SpeechView;

    static void Describe(TypeOf<EmperorArrivalManager>& type);
    void Initialize();
    void SetBattleCruiserVisible(bool visible);

    // Called by animations of the section.
    void OnEmperorStartedFalling();
    void OnEmperorLanded();

    /// Makes him stand up to speak, and sit down again.
    void PlayGenericSpeechSequence();
    void StopGenericSpeechSequence();

private:
    void refreshEmperorVisibilty();
    void forgetArrival();
    void onLevelSpawnedWithProgressTrigger(MetagameProgress progressTrigger);
    void hideEnemies();
    void arrive();
    void onLastSentenceStarted();
    void onSpeechFinished();
    Routine film();
    void stopFilming();
    Routine goOnWhenNobodySpeaks();
    Routine sendGuard();
    void showLanding(const std::vector<Ref<Character>>& guard) const;
    void pose(std::string_view state, bool isSitting) const;
    void letScreensShowEmperor(bool shown) const;

    bool _isExpected = false, _isGuardDue = false, _isThroneDue = false;
    Running _shot, _speech, _guard;
    std::vector<Ref<Character>> _hiddenEnemyCharacters;
};

} // namespace tarnwick
