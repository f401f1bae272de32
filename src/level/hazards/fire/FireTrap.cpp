/*
 * Fires jets of flame at fixed intervals that every peer works out from a shared start time. The
 * server activates the trap and sends its start time to the clients. In each physics step, the
 * trap turns the server's clock into a jet number and ignites when that number changes. The flames
 * show at once, while the trigger volume is switched on after a delay and off again when the jet's
 * time is up.
 */
#include "level/hazards/fire/FireTrap.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/LevelObjectEvents.h"

namespace tarnwick
{

namespace
{
// Stands for "no switching on is due". OnPhysicsStep only acts on times above 0.
constexpr float notYetLit = -1;

/// A random factor around 1.
float pitchAround(float variation) { return Chance().Float(1 - variation, 1 + variation); }
} // namespace

void FireTrap::Describe(TypeOf<FireTrap>& type)
{
    type.Field("TimeBetweenJets", &FireTrap::TimeBetweenJets).IncludeInLevelEditor({.MinValue = 1, .MaxValue = 100000});
    type.Field("InitialTimeOffset", &FireTrap::InitialTimeOffset)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 100000});
    type.Field("UsePointLight", &FireTrap::UsePointLight).IncludeInLevelEditor();
    type.Field("FireParticles", &FireTrap::FireParticles);
    type.Field("DelayBeforeTrigger", &FireTrap::DelayBeforeTrigger);
    type.Field("PerTrapPitchVariation", &FireTrap::PerTrapPitchVariation);
    type.Field("PerFlamePitchVariation", &FireTrap::PerFlamePitchVariation);
    type.Field("TrapAudioDropOffMultiplier", &FireTrap::TrapAudioDropOffMultiplier);
    type.Field("FireTrigger", &FireTrap::FireTrigger);
    type.Field("FireTriggerDuration", &FireTrap::FireTriggerDuration);
}

void FireTrap::OnStarted()
{
    _animator = Find<Animator>();
    if (GlobalEventManager* events = GlobalEventManager::Instance())
    {
        events->AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &FireTrap::activate);
        events->AddEventListener(GlobalEvents::Multiplayer1v1GameProgressUpdated, this,
                                 &FireTrap::onDuelProgressUpdated);
        events->AddEventListener(GlobalEvents::LevelDefeated, this, &FireTrap::deactivate);
        FireTrigger->SetActive(false);
    }
    // Drawn once, so each trap keeps its own basic pitch. Every flame varies it a little further.
    _currentTrapBasePitch = pitchAround(PerTrapPitchVariation);
    // The trap may appear with its section while the fight is in progress.
    if (!GameModeManager::IsInLevelEditor() && GameFlowManager::Instance()->AreHazardsOn())
        activate();
}

// --- When it runs ---

void FireTrap::OnEnabled()
{
    if (_isActivated)
        leaveOutEarlierJets(); // those that were due while its section was hidden
}

/// Clients still show a jet that has not started to burn, because the server's trap may have appeared before it.
/// Nobody must be burnt by a jet that is not there.
void FireTrap::leaveOutEarlierJets()
{
    // Take a delay of 0.5 and a jet that began 0.3 seconds ago. The server counts it as past. A
    // client looks 0.5 seconds back, gets the number of the jet before, and so ignites this one in
    // its next step.
    const float grace = TheSession().IsClient() ? DelayBeforeTrigger : 0;
    _lastFireActivationIndex = std::max(-1, jetIndexAt(Time().ServerTime() - grace));
}

void FireTrap::activate()
{
    // Several events can lead here. Without the first check, a second one would restart the
    // schedule in the middle of a fight. Clients are activated by FireTrapStartTimeEvent instead.
    if (_isActivated || !TheSession().IsServer())
        return;
    _startServerTime = Time().ServerTime();
    _lastFireActivationIndex = -1;
    // This must be set before tell, which sends nothing for an inactive trap.
    _isActivated = true;
    FireTrigger->SetActive(false);
    tell(GlobalTargets::AllClients);
}

void FireTrap::deactivate()
{
    _isActivated = false;
    // A time left over from an interrupted jet would switch the trigger on without flames as soon
    // as the trap is activated again.
    _timeToActivateTrigger = notYetLit;
    // OnPhysicsStep does nothing for an inactive trap, so a trigger that is on has to be switched
    // off here.
    FireTrigger->SetActive(false);
}

void FireTrap::onDuelProgressUpdated()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    if (duel && duel->IsProgress(MatchProgress1v1::Fighting))
        activate();
}

void FireTrap::tell(const Route& route) const
{
    if (const int index = networkIndex(); index != 0 && _isActivated)
        FireTrapStartTimeEvent::Post(route, index, _startServerTime);
}

void FireTrap::OnEvent(FireTrapStartTimeEvent& event)
{
    if (!isMeant(event.UniqueLevelID))
        return;
    _startServerTime = event.StartServerTime;
    _isActivated = true;
    leaveOutEarlierJets();
}

// --- The jets ---

int FireTrap::jetIndexAt(float serverTime) const
{
    // With a start at 100, an offset of 2 and an interval of 5, the time 113 gives floor(11 / 5) =
    // 2. Rounding down matters before the first jet: 101 gives -0.2 and thus -1, where cutting off
    // the fraction would give 0 and light the jet too early. An interval of 0 or less means no
    // jets.
    return TimeBetweenJets > 0
               ? CutToInt(std::floor((serverTime - _startServerTime - InitialTimeOffset) / TimeBetweenJets))
               : -1;
}

void FireTrap::OnPhysicsStep()
{
    if (!_isActivated || !TheSession().IsConnected())
        return;
    const float now = Time().ServerTime();
    // After this game has stood still, the clock jumps, and after the server has, it goes back.
    if (const int index = jetIndexAt(now); index != std::exchange(_lastFireActivationIndex, index) && index >= 0)
        ignite(_startServerTime + InitialTimeOffset + static_cast<float>(index) * TimeBetweenJets);
    if (_timeToActivateTrigger > 0 && now > _timeToActivateTrigger && !FireTrigger->IsActiveSelf())
    {
        FireTrigger->SetActive(true);
        _timeToActivateTrigger = notYetLit;
    }
    // This comes after the switching on, so the trigger of a jet that is already over goes off
    // again in the same step.
    if (now > _timeToDisableTrigger && FireTrigger->IsActiveSelf())
    {
        constexpr float fadeTime = 0.25f;
        if (_currentTrapAudio)
            _currentTrapAudio->FadeOut(fadeTime);
        FireTrigger->SetActive(false);
    }
}

void FireTrap::ignite(float begin)
{
    FireParticles->Play();
    if (UsePointLight && _animator)
        _animator->Play("Fire");
    _timeToActivateTrigger = begin + DelayBeforeTrigger;
    // Both times count from the beginning of the jet. With a delay of 0.5 and a duration of 2, the
    // trigger is on for 1.5 seconds.
    _timeToDisableTrigger = begin + FireTriggerDuration;
    _currentTrapAudio = AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->FireTrapIgnition,
                                                                      Self(), 0, false, TrapAudioDropOffMultiplier);
    if (!_currentTrapAudio)
        return;
    // The pitch is given as a difference from 1: factors of 1.1 and 0.9 make 0.99, which is an
    // offset of -0.01.
    _currentTrapAudio->SetPitchOffset(_currentTrapBasePitch * pitchAround(PerFlamePitchVariation) - 1);
    _currentTrapAudio->SetDoneCallback(
        [self = Ref(this)]
        {
            if (self)
                self->_currentTrapAudio = nullptr;
        });
}

// --- Its spawner ---

void FireTrapSpawner::Describe(TypeOf<FireTrapSpawner>& type)
{
    type.Base<TemplateInstantiator>();
    type.Field("TimeBetweenJets", &FireTrapSpawner::TimeBetweenJets);
    type.Field("InitialTimeOffset", &FireTrapSpawner::InitialTimeOffset);
}

void FireTrapSpawner::OnTemplateInstantiated(Object& instance)
{
    FireTrap& trap = *instance.Find<FireTrap>();
    // These two values determine when each jet is due, so they must be the same on every peer.
    trap.InitialTimeOffset = InitialTimeOffset;
    trap.TimeBetweenJets = TimeBetweenJets;
}

} // namespace tarnwick
