/*
 * Turns bumps against a ship's hull into a sound and shield sparks. The beginning of a contact and
 * its continuation both end up in `touch`, whose time limit of 0.3 seconds is shared by all
 * objects that touch the hull.
 */
#include "story/space/SpaceGarbageCollider.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/GlobalBattleCruiserParticleSystem.h"

namespace tarnwick
{

void SpaceGarbageCollider::OnStarted() { _owner = FindAbove<BattleCruiserController>(); }

void SpaceGarbageCollider::touch(const Contact& contact)
{
    constexpr double betweenSounds = 0.3;
    if (Time().Now <= _lastSoundTime + betweenSounds)
        return;
    _lastSoundTime = Time().Now;
    const Vector3 other = contact.Other.Position();
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->BattleCruiserGarbageCollisions, other);
    // The sound needs no ship, but the sparks do.
    if (!_owner || !_owner->IsAttachedAndAlive() || !_owner->HasShields())
        return;
    // A contact may come without points.
    const Vector3 impact = contact.Points.empty() ? other : contact.Points.front().Point;
    // One spark flies outwards and one inwards.
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(impact, impact - Position());
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(impact, Position() - impact);
}

} // namespace tarnwick
