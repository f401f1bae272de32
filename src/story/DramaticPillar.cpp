/*
 * Carries an enemy up and sets it free in a chain of callbacks: lift attaches it and starts the
 * mover, whose arrival calls release, which in turn schedules sink. The enemy is kept in
 * _characterOnPillar between these steps and may be gone by the next, so release tests it again.
 */
#include "story/DramaticPillar.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/DelegateScheduler.h"
#include "engine/render/ParticleSystem.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/movers/TwoPositionMover.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void DramaticPillar::Describe(TypeOf<DramaticPillar>& type)
{
    using T = DramaticPillar;
    type.Field("PillarMover", &T::PillarMover);
    type.Field("ReleaseParticleSystem", &T::ReleaseParticleSystem);
    type.Field("AlreadySeenOverrideHash", &T::AlreadySeenOverrideHash);
    type.Method("GrabNearestEnemyAndStartMoving", &T::GrabNearestEnemyAndStartMoving).CallFromAnimation();
    type.Method("GrabNearestEnemyAndStartMovingQuickly", &T::GrabNearestEnemyAndStartMovingQuickly).CallFromAnimation();
}

void DramaticPillar::lift(const TweenHash* hash)
{
    _characterOnPillar = CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(Position());
    if (!_characterOnPillar)
        return TheLog().Message("There is no enemy for the pillar to lift.");
    // As a child of the mover the enemy travels with it. Without the change of parent in release
    // it would also go down again with the pillar.
    _characterOnPillar->Self().SetParent(&PillarMover->Self());
    PillarMover->MoveToEndPosition({this, &DramaticPillar::release}, hash);
}

void DramaticPillar::release()
{
    // A dead enemy is detached too, but only a living one gets its AI back below.
    if (_characterOnPillar)
        _characterOnPillar->Self().SetParent(LevelSpecificWorldRoot::Root());
    if (_characterOnPillar && _characterOnPillar->IsAlive()) // it may have been shot on its way up
    {
        if (AIController* ai = _characterOnPillar->Find<AIController>())
        {
            ai->SetWaitingOnTrigger(false);
            ai->SetEnabled(true);
        }
        if (AISwordsmanController* fighter = _characterOnPillar->Find<AISwordsmanController>())
            fighter->TriggerJetpackBurst();
    }
    if (ReleaseParticleSystem)
        ReleaseParticleSystem->Play();
    // The pillar goes down two seconds later, whatever has become of the enemy.
    DelegateScheduler::Instance()->Schedule(this, &DramaticPillar::sink, 2);
}

void DramaticPillar::sink() { PillarMover->MoveToStartPosition(); }

} // namespace tarnwick
