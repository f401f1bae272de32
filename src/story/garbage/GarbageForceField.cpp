/*
 * Throws back what enters the field, and shows or hides the field itself. On the server,
 * OnTriggerEnter passes an arrow to tryDeflectProjectile and a robot to repulse, and both end by
 * posting the event that shows the effect. _isRepulsionDisabled blocks both paths. ResetForcefield
 * leaves it set, so SetRepulsionEnabled(true) has to follow before the field repels again. The
 * stored times limit how soon the same robot is thrown again and how often arrows are commented
 * on.
 */
#include "story/garbage/GarbageForceField.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "level/triggers/WhoEntered.h"
#include "net/schema/LevelObjectEvents.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// Returns false if nobody would listen, or if somebody is already talking.
bool commentOn(const FirstPersonMover& robot, const std::string& sequence, float delay)
{
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    // An empty sequence also counts as nothing said, so a caller can use the result to decide
    // whether its pause between comments begins.
    if (!robot.IsAliveAndNotAIControlled() || speech.IsAnyoneSpeaking() || sequence.empty())
        return false;
    speech.PlaySequence(sequence, false, delay);
    return true;
}

void tellEveryone(const Vector3& position, const Vector3& facing, bool isArrow)
{
    // Sent unreliably because a lost event costs just the visual effect: the throw or the
    // deflection has already happened on the server.
    ForcefieldRepulsionEvent::Post(Reliability::Unreliable, position, facing, isArrow);
}
} // namespace

void GarbageForceField::Describe(TypeOf<GarbageForceField>& type)
{
    type.Field("RepulsionDirection", &GarbageForceField::RepulsionDirection);
    type.Field("RepulsionDirectionOverride", &GarbageForceField::RepulsionDirectionOverride);
    type.Field("RepulseMultiplier", &GarbageForceField::RepulseMultiplier).IncludeInLevelEditor();
    type.Field("ReflectArrowsBack", &GarbageForceField::ReflectArrowsBack).IncludeInLevelEditor();
    type.Field("DisableCommentary", &GarbageForceField::DisableCommentary).IncludeInLevelEditor();
    type.Field("AchievementEvent", &GarbageForceField::AchievementEvent);
    type.Field("ForcefieldRepulseVFX", &GarbageForceField::ForcefieldRepulseVFX);
    type.Field("ForcefieldDisableVFX", &GarbageForceField::ForcefieldDisableVFX);
    type.Field("ForcefieldRenderers", &GarbageForceField::ForcefieldRenderers);
    type.Field("RepulseOnlyClones", &GarbageForceField::RepulseOnlyClones);
    type.Field("RepulsedSpeech", &GarbageForceField::RepulsedSpeech);
    type.Field("ArrowRepulsedSpeech", &GarbageForceField::ArrowRepulsedSpeech);
}

// --- Repulsion ---

void GarbageForceField::OnTriggerEnter(Collider& other)
{
    if (_isRepulsionDisabled || !TheSession().IsServer())
        return;
    // Without ReflectArrowsBack the lookup is skipped, and an arrow is then treated like any other
    // collider below.
    if (ArrowProjectile* arrow = ReflectArrowsBack ? CacheManager::GetArrowProjectile(other.Self()) : nullptr)
        return tryDeflectProjectile(*arrow);
    constexpr double secondsBetweenThrows = 1;
    FirstPersonMover* robot = HumanoidOf(other);
    // The same robot is ignored for one second after a throw, so that a further contact does not
    // throw it twice. Thrown at 10.0, it is ignored at 10.4 and still at 11.0, and can be thrown
    // at 11.1. Just the last robot is remembered, so another robot in between ends the pause
    // early.
    if (!robot || !robot->IsPlayerTeam || !robot->IsAlive() || (RepulseOnlyClones && !robot->IsNeutral) ||
        (_lastCharacterRepulsed == robot && Time().Now - _timeOfLastRepulsion <= secondsBetweenThrows))
        return;
    repulse(*robot);
}

void GarbageForceField::repulse(FirstPersonMover& robot)
{
    _lastCharacterRepulsed = robot;
    _timeOfLastRepulsion = Time().Now;
    const Vector3 direction = RepulsionDirectionOverride ? RepulsionDirectionOverride->Forward() : RepulsionDirection;
    constexpr float mostPower = 8; // limited, because anybody can make levels
    // The sign survives the limit: a multiplier of 20 becomes 8, and -20 becomes -8.
    robot.SendFalling(direction, std::clamp(RepulseMultiplier, -mostPower, mostPower), 1, 0.5f, nullptr);
    if (!DisableCommentary)
        commentOn(robot, RepulsedSpeech, 3);
    // The effect faces against the throw, towards the side from which the robot came.
    tellEveryone(robot.GetCenterOfChestPosition(), -direction, false);
    if (AchievementEvent != SimpleAchievementEvent::None)
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::SimpleAchivementEvent, AchievementEvent);
}

void GarbageForceField::tryDeflectProjectile(ArrowProjectile& arrow)
{
    // The arrow flies back to its owner, so one without an owner, or whose owner is not a
    // FirstPersonMover, is left as it is. So is an arrow that no longer flies.
    FirstPersonMover* owner = arrow.GetOwner() ? arrow.GetOwner()->As<FirstPersonMover>() : nullptr;
    if (!arrow.IsFlying() || !owner)
        return;
    arrow.FlyBackFromNonCharacterDeflection(owner, true);
    constexpr double secondsBetweenComments = 5;
    // The speech is tried last, and the time is stored only if it was really started. After a
    // comment at 20, an arrow at 23 is deflected in silence. If somebody is talking at 26, the
    // stored time stays 20 and the next arrow may try again.
    if (!DisableCommentary && Time().Now - _timeOfLastArrowRepulsionSpeech > secondsBetweenComments &&
        commentOn(*owner, ArrowRepulsedSpeech, 1))
        _timeOfLastArrowRepulsionSpeech = Time().Now;
    const Vector3 position = arrow.Position();
    tellEveryone(position, (owner->GetCenterOfChestPosition() - position).Unit(), true);
}

// --- Visuals ---

void GarbageForceField::ResetForcefield()
{
    // A hideForceField that is still waiting would otherwise hide the parts again after they have
    // been shown here.
    StopRoutines();
    _isRepulsionDisabled = true;
    if (ForcefieldDisableVFX)
        ForcefieldDisableVFX->Self().SetActive(false);
    for (Object* part : ForcefieldRenderers)
        part->SetActive(true);
    if (Animator* animator = Find<Animator>())
        animator->Play("Idle");
}

void GarbageForceField::DisableForcefieldWithAnimation()
{
    // Repulsion ends at once, while the visible parts follow in the routine.
    _isRepulsionDisabled = true;
    Start(hideForceField());
}

Routine GarbageForceField::hideForceField()
{
    // Counted from the call, the overload effect and sound start after 2 seconds, and the parts
    // vanish after 5. StopRoutines can end the sequence during either wait.
    co_await Seconds(2);
    if (ForcefieldDisableVFX)
    {
        ForcefieldDisableVFX->Self().SetActive(true);
        ForcefieldDisableVFX->Play();
    }
    if (ForcefieldRepulseVFX)
        ForcefieldRepulseVFX->Self().SetLocalPosition({0, 0, -1});
    if (Animator* animator = Find<Animator>())
        animator->Play("DisableIntro");
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->ForcefieldOverload);
    co_await Seconds(3);
    // Looked up again, because the animator found before the wait may be gone by now.
    if (Animator* animator = Find<Animator>())
        animator->Play("Disable");
    for (Object* part : ForcefieldRenderers)
        part->SetActive(false);
}

} // namespace tarnwick
