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

/// Stages the emperor over the arena: his ship, his throne, and how he comes.
///
/// In the level at which he arrives the enemies are gone as soon as it stands. The lift comes up: his section descends
/// from the ship, he falls after it, and speaks; with his last sentence the enemies fly down in formation, and the
/// fight begins as they land. From then on he sits there, and gets up to speak.
class EmperorArrivalManager : public Singleton<EmperorArrivalManager>
{
public:
    Ref<Object> EmperorSectionGO;
    /// "Hidden", "Revealed", "Reveal", "ThroneEnter", "ThroneBack" and "ThroneBackToFront".
    Ref<Animator> EmperorSectionAnimator;
    /// Both halves have "Falling", "Land", "SitDown", "StandUp" and "Sitting".
    Ref<CharacterModel> EmperorCharacterModel;
    Ref<Object> BattleCruiserGO, BattleCruiserHangarSpawnPoint;
    /// Seconds from the hangar to the floor.
    float EnemyFallDuration = 0;
    /// The formation passes it on its way.
    Ref<Object> SpiderMoveWayPoint;
    /// Goes with each robot, and ends by itself.
    Ref<Object> DescentVFXTemplate;
    Ref<Object> SmallLandingVFXTemplate, BigLandingVFXTemplate;
    /// The player looks at it until the emperor falls; "Reveal" moves it.
    Ref<Object> Spectacle;
    float SecondsOfSpectacle = 0;
    /// Films the landing from near by, until he has begun to speak; the next one then comes closer until he sends his
    /// guard.
    Ref<LevelEditorCinematicCamera> LandingShot, SpeechShot;
    float SecondsOfLandingShot = 0, SecondsOfSpeechShot = 0;
    /// What the screens show while he speaks.
    Ref<ArenaCameraTarget> SpeechView;

    static void Describe(TypeOf<EmperorArrivalManager>& type);
    void Initialize();
    void SetBattleCruiserVisible(bool visible);

    // Clips of the section call these.
    void OnEmperorStartedFalling();
    void OnEmperorLanded();

    /// He gets up to speak, and sits down again.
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
