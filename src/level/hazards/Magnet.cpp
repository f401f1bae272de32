/*
 * Pulls robots towards a magnet or pushes them away in pulses, and creates the magnets that a
 * level asks for. A pulse emits particles on each peer, but only the owner changes velocities. The
 * state tells all peers the range, the direction and whether the magnet is active, while strength,
 * pace and lifetime come from Initialize and stay local. The spawner fills both from the same
 * values, so that the effect shown agrees with the push.
 */
#include "level/hazards/Magnet.h"
#include "ai/CharacterTracker.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/sections/SectionMember.h"
#include "net/schema/EntityTemplateTable.h"
#include "presentation/effects/DestroyOnLevelCleanup.h"
#include "robot/character/Character.h"

namespace tarnwick
{

// --- The magnet ---

void Magnet::Describe(TypeOf<Magnet>& type)
{
    type.Field("DefaultScale", &Magnet::DefaultScale);
    type.Field("AttractionParticleSystem", &Magnet::AttractionParticleSystem);
    type.Field("RepulsionParticleSystem", &Magnet::RepulsionParticleSystem);
    type.Field("ParticlesToEmit", &Magnet::ParticlesToEmit);
}

void Magnet::Initialize(float accelerationPerPulse, float waitBetweenPulses, float timeToLive)
{
    _accelerationPerPulse = accelerationPerPulse;
    _waitBetweenPulses = waitBetweenPulses;
    // A lifetime of 10 given at server time 100 ends at 110. With 0 the value becomes -1, which
    // OnPhysicsStep and pulse read as having no end.
    _timeToDestroy = timeToLive > 0 ? Time().ServerTime() + timeToLive : StaysForEver;
}

void Magnet::Attached()
{
    State()->IsActive.AddCallback(this, &Magnet::refreshVisibility);
    State()->Acceleration.AddCallback(this, &Magnet::refreshVisibility);
    State()->Range.AddCallback(this, &Magnet::rescale);
    State()->Transform.Bind(&Self());
    // The callbacks cover later changes. These two calls cover the values that the state already
    // holds.
    refreshVisibility();
    rescale();
}

void Magnet::rescale()
{
    // A Range of 25 with a DefaultScale of 50 gives 0.5, so the effects shrink to half their size.
    const Vector3 scale = Vector3::One() * (State()->Range / DefaultScale);
    AttractionParticleSystem->Self().SetLocalScale(scale);
    RepulsionParticleSystem->Self().SetLocalScale(scale);
}

void Magnet::refreshVisibility()
{
    AttractionParticleSystem->Self().SetActive(State()->IsActive && State()->Acceleration > 0);
    RepulsionParticleSystem->Self().SetActive(State()->IsActive && State()->Acceleration < 0);
}

void Magnet::OnPhysicsStep()
{
    const float now = Time().ServerTime();
    if (now > _timeOfLastPulse + _waitBetweenPulses)
    {
        pulse();
        // Counts from this step and not from when the pulse was due, so a long pause is followed
        // by one pulse instead of a burst.
        _timeOfLastPulse = now;
    }
    if (_timeToDestroy > 0 && now > _timeToDestroy)
        Self().Destroy();
}

void Magnet::pulse()
{
    if (_isDetached || !State() || !State()->IsActive)
        return;
    (State()->Acceleration > 0 ? AttractionParticleSystem : RepulsionParticleSystem)->Emit(ParticlesToEmit);
    // A magnet with a limited lifetime moves robots even while hazards are off.
    if (IsOwner() && (_timeToDestroy > 0 || GameFlowManager::Instance()->AreHazardsOn()))
        moveRobots();
}

void Magnet::moveRobots() const
{
    // Goes through a copy, so that a change to the tracker's list cannot disturb the loop.
    for (Character* robot : std::vector(CharacterTracker::Instance()->GetAllLivingCharacters()))
    {
        const Vector3 way = robot ? Position() - robot->Position() : Vector3();
        if (!robot || !robot->Self().IsActive() || way.Length() > State()->Range ||
            CharacterTracker::IsInRoomsBelowArena(*robot))
            continue;
        // The strength is the same at any distance within the range. A negative one points away
        // from the magnet.
        const Vector3 push = way.Unit() * _accelerationPerPulse;
        if (State()->OverrideVelocityEachPulse)
            robot->SetVelocity(push);
        else
            robot->AddVelocity(push);
    }
}

// --- Its spawner ---

void MagnetSpawner::Describe(TypeOf<MagnetSpawner>& type)
{
    type.Field("StartActive", &MagnetSpawner::StartActive).IncludeInLevelEditor();
    type.Field("Range", &MagnetSpawner::Range).IncludeInLevelEditor();
    type.Field("AccelerationPerPulse", &MagnetSpawner::AccelerationPerPulse).IncludeInLevelEditor();
    type.Field("WaitBetweenPulses", &MagnetSpawner::WaitBetweenPulses).IncludeInLevelEditor();
    type.Field("OverrideVelocityEachPulse", &MagnetSpawner::OverrideVelocityEachPulse).IncludeInLevelEditor();
    type.Field("PreviewRangeSphere", &MagnetSpawner::PreviewRangeSphere);
}

void MagnetSpawner::OnCreated()
{
    if (PreviewRangeSphere && !isShownAsPlaceholder())
        PreviewRangeSphere->SetActive(false);
}

void MagnetSpawner::OnFrame()
{
    if (PreviewRangeSphere && GameModeManager::IsInLevelEditor())
        PreviewRangeSphere->SetLocalScale(Vector3::One() * (2 * Range));
    // Until the level is built, nobody knows which sections are shown.
    const SectionMember* member = Find<SectionMember>();
    // A spawner without sections need not wait for the level. The base class's OnStarted is called
    // from here because the spawner's own does nothing.
    if (!member || member->Sections.empty() ||
        (!LevelManager::Instance()->IsSpawningCurrentLevel() && member->ShouldShowSection()))
        HazardSpawner::OnStarted();
}

void MagnetSpawner::createHazard()
{
    Magnet& magnet = *TheSession().Instantiate(EntityTemplateTable::Magnet).Find<Magnet>();
    magnet.Self().SetPosition(Position());
    magnet.Self().Add<DestroyOnLevelCleanup>();
    MagnetState& state = *magnet.State();
    state.IsActive = StartActive;
    state.Range = Range;
    state.Acceleration = AccelerationPerPulse;
    state.OverrideVelocityEachPulse = OverrideVelocityEachPulse;
    magnet.Initialize(AccelerationPerPulse, WaitBetweenPulses, 0);
}

} // namespace tarnwick
