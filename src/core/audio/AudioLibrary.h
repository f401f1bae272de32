#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

// clang-format off
/// Every sound and music track of the game. Levels store these names, so they must never change, misspelt ones
/// included.
#define AUDIO_LIBRARY(ONE, LIST) \
    /* Music */                                                                                                       \
    LIST(CombatMusic) LIST(VictoryMusic) LIST(UpgradeRoomMusic)                                                       \
    ONE(EmperorSpeechMusic) ONE(GhostSpeechMusic) ONE(Chapter2GarbageChaseMusic) ONE(PhotoClipMusic)                  \
    ONE(Chapter3IntroMusic) ONE(Chapter3EndingMusic) ONE(Chapter3NonCombatMusic) ONE(Chapter3CombatMusic)             \
    ONE(MultiplayerIntroMusic) ONE(MultiplayerVictoryMusic) ONE(MultiplayerDefeatMusic)                               \
    ONE(BattleRoyaleWaitingMusic) ONE(BattleRoyaleTransitionMusic) ONE(BattleRoyaleCombatMusic)                       \
    ONE(BattleRoyaleFinalBattleMusic) ONE(Chapter4MessageMusic) ONE(Chapter4IntroMusic) ONE(Chapter4VictoryMusic)     \
    ONE(Chapter4TravelInTubesMusic) ONE(Chapter5VictoryMusic) ONE(C5_IntroMusic) ONE(C5_MindSpaceTensionMusic)        \
    ONE(C5_MindSpaceCombatMusic) ONE(C5_Vozadizara7000Music) ONE(C5_SpaceTutorialMusic) ONE(C5_SpaceCombatMusic)      \
    ONE(C5_SpaceBossBattleMusic) ONE(C5_EmperorWrecksYourShipMusic) ONE(C5_PrisonCellMusic) ONE(C5_FlashbackMusic)    \
    ONE(C5_ShipTraversalMusic) ONE(C5_EmperorFinalBattleMusic) ONE(C5_CreditsMusic)                                   \
    /* Sounds */                                                                                                      \
    ONE(EmperorSpeechEndRiser) ONE(AudienceCheering) ONE(SwordSwingHorizontal) ONE(SwordSwingAirCleave)               \
    ONE(SwordHitGround) ONE(JumpUp) ONE(BowDraw) ONE(BowRelease) ONE(RoundVictory) ONE(RoundDefeat)                   \
    ONE(MortarFireShort) ONE(LiftTravel) ONE(LiftArrived) ONE(LiftStarted) ONE(ForcefieldRepulse)                     \
    ONE(ForcefieldOverload) ONE(EmperorLand) ONE(ThroneTVLanded) ONE(SpiderLand) ONE(GhostWin1HumansEscapedSound)     \
    ONE(ActivateClone) ONE(PushEnergy) ONE(BrassmothRiser) ONE(BrassmothIntro) ONE(JetpackActivate) ONE(JetpackLoop)  \
    ONE(JetpackDisengage) ONE(DashActivate) ONE(DashActivateNoJetpack) ONE(DifficultyShiftHorn) ONE(JumpPadAcivate)   \
    ONE(BeginFireSwordSwing) ONE(FireSwordSwing) ONE(FireSwordSwingCleave) ONE(FireFlameBreath)                       \
    ONE(FireTrapIgnition) ONE(FireBowLaunch) ONE(RandomUpgradeSelection) ONE(MascotSlideIn) ONE(MascotVoteUpZap)      \
    ONE(LaserWarmupBeep) ONE(LaserWarmup) ONE(LaserTurnOn) ONE(LaserOnIdle) ONE(LaserFlyBy) ONE(SwordBlockFallOver)   \
    ONE(OverseerHighJump) ONE(OverseerJumpPrep) ONE(CheerRewardSelection) ONE(AutoLaserTargeting) ONE(BRRoundStart1)  \
    ONE(BRUpgradeDropCountdown1) ONE(BRUpgradeDropCountdown2) ONE(BRUpgradeDropCountdown3)                            \
    ONE(BRUpgradeDropCountdown4) ONE(BRUpgradeDropCountdown5) ONE(BRUpgradeDropContested) ONE(BRFinalZoneArrival)     \
    ONE(SummonAllyStart) ONE(LevelEditorTrackCreated) ONE(MachinePowerUp) ONE(LightsOn) ONE(HackingIntro)             \
    ONE(HackingSucess) ONE(MagBootsStep) ONE(CoopWaitingSpawnEnemy) ONE(EmoteSelectionSound)                          \
    ONE(BattleCruiserGatlingFireLoop) ONE(BattleCruiserMissileLock) ONE(BattleCruiserPlanetCollision) ONE(DoorOpen)   \
    ONE(DoorClose) ONE(HammerSpikeSlamImpact) ONE(AntiArrowLaser) ONE(ErrorBeep) ONE(MetalImpact1) ONE(MetalImpact2)  \
    ONE(MetalImpact3) ONE(MetalImpact4) ONE(MetalImpact5) ONE(InceptionHorn1) ONE(InceptionHorn2)                     \
    ONE(MindSpaceSpiderExplosion) ONE(MindSpaceEnvironmentSwordImpact) ONE(MindSpaceHammerHitEnvironment)             \
    ONE(MindSpaceBulletHit) ONE(Vozadizara7000MachineGunChargeUp) ONE(EmperorExplosion) ONE(EmperorSparks)            \
    ONE(Stinger1_Horror) ONE(Stinger2_Drum) ONE(Stinger3_Drum) ONE(Stinger4_Drum) ONE(Stinger5_Drums) ONE(Riser1)     \
    ONE(Riser2) ONE(Riser3) ONE(Explosion1) ONE(Explosion2) ONE(Explosion3)                                           \
    /* Sounds with several takes */                                                                                   \
    LIST(UISelectionMove) LIST(UISelectionPress) LIST(UISelectionBack) LIST(BeginSwordSwings)                         \
    LIST(SwordSwingsVertical) LIST(SwordImpacts) LIST(SwordBlocks) LIST(SwordHitShield)                               \
    LIST(SwordEnvironmentImpacts_Emperor) LIST(SwordEnvironmentImpacts) LIST(BodyPartsHitGround) LIST(ArrowFlyBy)     \
    LIST(ArrowImpactGround) LIST(ArrowHitSword) LIST(FootstepRobot) LIST(MortarProjectileLand) LIST(MortarExplosion)  \
    LIST(MortarFire) LIST(MortarWalkerExplosion) LIST(Welding) LIST(UpgradeButtonClicked) LIST(SoundVolumeTest)       \
    LIST(KickSwoosh) LIST(KickImpact) LIST(TwitchEmoteActivationSound) LIST(TwitchBetSettledUsernameSound)            \
    LIST(HammerImpacts) LIST(HammerImpacts2) LIST(HammerHitEnvironment) LIST(HammerHitEnvironment_Emperor)            \
    LIST(HammerHitShield) LIST(FireSwordImpacts) LIST(FireSwordImpactsSecondary) LIST(FireSwordImpactsCrunch)         \
    LIST(FireSwordEnvironmentImpacts) LIST(FirePersonOnFireSounds) LIST(FireBowWhooshes) LIST(FireBowGroundImpacts)   \
    LIST(FirePop) LIST(LavaEnemyPlop) LIST(ArmorDestroyed) LIST(AnnounceRepairComplete) LIST(MascotVoteUp)            \
    LIST(MascotVoteDown) LIST(LaserImpacts) LIST(LaserImpacts2) LIST(AchievementRewardedSound)                        \
    LIST(BattleCruiserLaserBlast) LIST(BattleCruiserGarbageCollisions) LIST(SpaceRepairRobotDeath)                    \
    LIST(DualWieldingSmashExplosion) LIST(MindSpaceSwordImpact) LIST(MindSpaceHammerImpact)
// clang-format on

/// All sounds and music by name: `AudioLibrary::Instance()->JumpUp`. There is one library for the whole program, and it
/// outlives every scene.
class AudioLibrary : public Singleton<AudioLibrary>
{
public:
#define ONE(name) AudioClipDefinition name;
#define LIST(name) std::vector<AudioClipDefinition> name;
    AUDIO_LIBRARY(ONE, LIST)
#undef ONE
#undef LIST

    static void Describe(TypeOf<AudioLibrary>& type);
    /// Creates the library unless it already exists.
    static void Load();
    void OnCreated() override;

    /// Returns a single sound or a music track; for a list of tracks, the first one. Null for any other name.
    const AudioClipDefinition* GetAudioClip(const std::string& clipName) const;
    /// Returns all takes of a sound that has several. Null for any other name, including music.
    const std::vector<AudioClipDefinition>* GetAudioClips(const std::string& clipName) const;
    /// The names of all sounds, sorted.
    const std::vector<std::string>& GetAudioClipNames() const { return _allClipsNames; }
    const std::vector<std::string>& GetMusicClipNames() const { return _allMusicClipsNames; }

private:
    std::map<std::string, const AudioClipDefinition*> _nameToClipDictionary;
    std::map<std::string, const AudioClipDefinition*> _nameToMusicClipDictionary;
    std::map<std::string, const std::vector<AudioClipDefinition>*> _nameToClipsDictionary;
    std::vector<std::string> _allClipsNames;
    std::vector<std::string> _allMusicClipsNames;
};

} // namespace tarnwick
