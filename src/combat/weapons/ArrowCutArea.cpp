#include "combat/weapons/ArrowCutArea.h"
#include "combat/PeerRole.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/util/PhysicsManager.h"

namespace tarnwick
{

void ArrowCutArea::Describe(TypeOf<ArrowCutArea>& type)
{
    type.Base<BladeCutArea>();
    type.Field("ArrowProjectile", &ArrowCutArea::ArrowProjectile);
}

void ArrowCutArea::OnPhysicsStep()
{
    // A server learns about a shot late. The arrow's first step makes up for the delay, and can jump past whole robots.
    if (IsDamageActive() && _justEnabledDamage && CurrentPeerRole() == PeerRole::Server)
    {
        _justEnabledDamage = false;
        const SweptEdge edge = sweptEdge();
        touchAllBetween(Lerp(edge.Last1, edge.Last2, 0.5f), Lerp(edge.New1, edge.New2, 0.5f));
        touchAllBetween(edge.Last1, edge.New1);
        touchAllBetween(edge.Last2, edge.New2);
    }
    BladeCutArea::OnPhysicsStep();
}

void ArrowCutArea::touchAllBetween(const Vector3& from, const Vector3& to)
{
    PhysicsManager& physics = *PhysicsManager::Instance();
    const auto count = static_cast<size_t>(physics.RaycastAgainstBodyPartsNonAlloc(from, to));
    const std::span<const Hit> found = physics.GetBodyPartRayCastHits().first(count);
    const std::vector<Hit> hits(found.begin(), found.end()); // a copy, since a deflection can run another ray cast
    if (ArrowProjectile)
    {
        const Vector3 end = ArrowProjectile->Position(), velocity = ArrowProjectile->GetVelocity();
        for (const Hit& hit : hits)
        {
            ArrowProjectile->Self().SetPosition(hit.Point); // if somebody sends it back, it begins there
            ArrowProjectile->TryDeflectOnTriggerEnter(*hit.Who);
            if (ArrowProjectile->GetVelocity() != velocity)
                return;
        }
        ArrowProjectile->Self().SetPosition(end);
    }
    for (const Hit& hit : hits)
        OnTriggerEnter(*hit.Who);
}

} // namespace tarnwick
