/*
 * Keeps a list of the robot parts that touch a fire and ignites them again every half second.
 * beginContact lights a part at once and starts the routine if it is not running; the routine ends
 * by itself when the list is empty. Parts of the mind space bypass the list and are set on fire
 * directly.
 */
#include "level/hazards/fire/BurningBodyParts.h"
#include "core/util/CacheManager.h"
#include "engine/physics/BoxCollider.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/MindSpaceBodyPart.h"

namespace tarnwick
{

namespace
{
Vector3 lowestPointOf(const Collider& collider)
{
    const Bounds box = collider.Box();
    return {box.Centre().X, box.Min.Y, box.Centre().Z};
}

bool canStillBurn(const MechBodyPart& part)
{
    const BoxCollider* hitBox = part.GetMyVolume().Hitbox;
    return part.IsActiveAndEnabled() && hitBox && hitBox->Self().IsActive();
}
} // namespace

void BurningBodyParts::beginContact(Collider& other, DamageSourceType damageSourceType)
{
    if (MechBodyPart* part = MechBodyPart::TryGetFromCollider(other))
    {
        // A part is listed once, even if several of its colliders touch the fire, so it does not
        // burn at a multiple of the rate.
        if (std::ranges::any_of(_touching, [&](const Touching& one) { return one.Part == part; }))
            return;
        _touching.push_back({*part, other});
        ignite(lowestPointOf(other), *part);
        if (!_igniting.IsRunning())
            _igniting = Start(igniteAgainAndAgain());
    }
    else if (MindSpaceBodyPart* solid = CacheManager::GetMindSpaceBodyPart(other.Self());
             solid && !solid->HasLostAllConnectionPointsToParent())
        solid->TrySetOnFire(other.Position(), nullptr, damageSourceType);
}

void BurningBodyParts::endContact(const Collider& other)
{
    if (const MechBodyPart* part = MechBodyPart::TryGetFromCollider(other))
        std::erase_if(_touching, [&](const Touching& one) { return one.Part == part; });
}

Routine BurningBodyParts::igniteAgainAndAgain()
{
    while (!_touching.empty())
    {
        // The wait comes first because beginContact has already lit the part. A part that joins a
        // running routine may wait less than half a second.
        co_await Seconds(0.5);
        for (size_t i = _touching.size(); i-- > 0;)
            if (i < _touching.size()) // burning up one part may remove others from the list
                igniteOrForget(i);
    }
}

void BurningBodyParts::igniteOrForget(size_t index)
{
    // This is a copy, because ignite can change the list while the part is still in use.
    const auto [part, through] = _touching[index];
    if (part && through && canStillBurn(*part))
        ignite(lowestPointOf(*through), *part);
    else
        _touching.erase(_touching.begin() + static_cast<ptrdiff_t>(index));
}

} // namespace tarnwick
