/*
 * Moves a weapon along a fixed path through a target and damages the body parts that its edge
 * sweeps over. Strike stores target, direction and tilt, takes a new attack ID and activates the
 * object. Each physics step then advances the time, poses the weapon, and gives the area between
 * the old and the new edge to hit(), which selects parts and leaves the kind of damage to
 * damage(). At the end of Duration the object deactivates itself until the next Strike.
 */
#include "tests/support/game/yard/YardWeapon.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/SwordLineRenderManager.h"
#include "core/audio/AudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void YardWeapon::Describe(TypeOf<YardWeapon>& type)
{
    type.Field("Moves", &YardWeapon::Moves);
    type.Field("Source", &YardWeapon::Source);
    type.Field("Fire", &YardWeapon::Fire);
    type.Field("EdgeStart", &YardWeapon::EdgeStart);
    type.Field("EdgeEnd", &YardWeapon::EdgeEnd);
    // The lower limit matters because OnPhysicsStep divides by the duration.
    type.Field("Duration", &YardWeapon::Duration).AtLeast(0.05);
    type.Field("Pieces", &YardWeapon::Pieces);
    type.Field("SwingSound", &YardWeapon::SwingSound);
    type.Field("HitSound", &YardWeapon::HitSound);
}

void YardWeapon::sound(const std::string& name) const
{
    if (!name.empty())
        AudioManager::Instance()->PlayAt(name, _target);
}

void YardWeapon::Strike(const Vector3& target, const Vector3& direction, float tilt)
{
    _target = target;
    _direction = direction.Unit();
    _tilt = tilt;
    _time = 0;
    _hasHit = false;
    _attack = AttackManager::Instance()->GetNextAttackID();
    Self().SetActive(false); // it appears there instead of flying in from its last strike
    // The first physics step sweeps from this pose. Without it, the edge would cut everything
    // between its last strike and this one.
    pose(0);
    Self().SetActive(true);
    sound(SwingSound);
}

void YardWeapon::pose(float part)
{
    auto eased = [](float t) { return t * t * (3 - 2 * t); };
    // The direction must not be vertical, or the cross product has no length to normalize.
    const Vector3 right = Cross(Vector3::Up(), _direction).Unit(), up = Cross(_direction, right);
    if (Moves == Way::Thrust || Moves == Way::Touch)
    {
        // Moves out, pauses for a moment, and moves back.
        constexpr float draw = 2;
        const float through = Moves == Way::Thrust ? 1.5f : 0.1f;
        // Reaches 1 at 35% of the time, stays there until 55%, and is back at 0 at the end. A
        // thrust thus goes from 2 before the target to 1.5 beyond it.
        const float out = eased(Clamp01(std::min(part / 0.35f, (1 - part) / 0.45f)));
        const Vector3 tip = _target + _direction * Lerp(-draw, through, out);
        const Vector3 along = Moves == Way::Thrust ? _direction : (_direction + up * 0.8f).Unit();
        Self().SetPose(tip - along * EdgeEnd.Y, Quaternion::Look(right, along));
        return;
    }
    // Rotates around a point in front of the target. The edge passes the target at the angle 0.
    const bool smashes = Moves == Way::Smash;
    // At 90 degrees `side` becomes `up`, so a smash comes down from above whatever tilt was
    // passed.
    const float tilt = (smashes ? 90 : _tilt) * DegreesToRadians;
    const Vector3 side = right * -std::cos(tilt) + up * std::sin(tilt);
    const float falling = Clamp01(part / 0.7f);
    // A smash speeds up, at 35% of the time it is at 73 degrees, and it rests at -8 from 70% on. A
    // slash crosses the target halfway through.
    const float angle = (smashes ? Lerp(100, -8, falling * falling) : Lerp(100, -100, eased(part))) * DegreesToRadians;
    const Vector3 along = _direction * std::cos(angle) + side * std::sin(angle);
    // The point at 65% of the edge is the one that meets the target at angle 0.
    const Vector3 middle = Lerp(EdgeStart, EdgeEnd, 0.65f);
    Self().SetPose(_target - _direction * middle.Y + side * middle.X, Quaternion::Look(Cross(_direction, side), along));
}

void YardWeapon::OnPhysicsStep()
{
    // Read before pose() moves the weapon, since the sweep needs both positions of the edge.
    const Vector3 last1 = Self().PointToWorld(EdgeStart), last2 = Self().PointToWorld(EdgeEnd);
    _time += Time().Step;
    const float part = std::min(1.0f, static_cast<float>(_time) / Duration);
    pose(part);
    const SweptEdge edge{last1, last2, Self().PointToWorld(EdgeStart), Self().PointToWorld(EdgeEnd)};
    hit(edge);
    if (SwordLineRenderManager* trails = SwordLineRenderManager::Instance(); trails && Moves == Way::Slash)
        trails->AddPoints(_attack, Lerp(edge.New1, edge.New2, 0.5f), edge.New2);
    // Comes after hit(), so that the last stretch of the path still does damage.
    if (part >= 1)
        Self().SetActive(false);
}

void YardWeapon::hit(const SweptEdge& edge)
{
    constexpr int mostCuts = 4; // for pieces that belong to no robot
    Bounds swept;
    for (const Vector3& point : {edge.Last1, edge.Last2, edge.New1, edge.New2})
        swept.Add(point);
    for (MechBodyPart* body : App::Current().World.All<MechBodyPart>())
    {
        const Frame& frame = *body->GetCurrentFrame();
        const Bounds box =
            Bounds{{}, frame.Size().ToVector3() * body->GetMyVolume().VoxelSize}.Transformed(frame.Self().ToWorld());
        // Does not hit a piece again that this same strike has cut off.
        const bool isLoose = !body->FindAbove<Character>();
        // The cheap box test comes first. Parts that still belong to a robot have no limit of cuts
        // here.
        if (!box.Overlaps(swept) || body->IsOwnedByMainPlayer() ||
            (isLoose && (body->GetNumTimesCut() >= mostCuts || body->GetLastDamageByAttackID() == _attack)))
            continue;
        // Found before the damage, which may remove that very voxel.
        const Vector3 nearest = body->GetClosestWorldPositionWithVoxelTo(
            Moves == Way::Slash ? Lerp(edge.Last1, edge.Last2, 0.65f) : edge.Last2);
        // damage() runs for each part, but only the first success of a strike goes on to the sound
        // and the effect.
        if (!damage(*body, edge) || std::exchange(_hasHit, true))
            continue;
        sound(HitSound);
        if (Moves != Way::Touch)
            AttackManager::Instance()->CreateSwordHitVFX(nearest);
    }
}

bool YardWeapon::damage(MechBodyPart& body, const SweptEdge& edge) const
{
    const FireManager* fires = FireManager::Instance();
    const FireSpreadDefinition* fire = fires ? fires->GetFireSpreadDefinition(Fire) : nullptr;
    const Blow blow{_attack, nullptr, Source};
    const Vector3 way = edge.New2 - edge.Last2;
    if (Moves == Way::Slash)
        return body.TryCutVolume(edge, blow, true, fire, true);
    if (Moves == Way::Thrust)
    {
        constexpr int radius = 1;
        bool hasStabbed = false; // each stab ends at the first voxel, and the point moves on
        // Stabs only while the point moves forward; on the way back the product is negative and
        // nothing happens.
        while (Dot(way, _direction) > 0 && body.TryStabVolume(edge.Last2, edge.New2, blow, radius, Fire, false))
            hasStabbed = true;
        return hasStabbed;
    }
    // A smash cracks a part once per strike, though its edge may stay inside for several steps. A
    // touch may set fire in every step.
    if (!body.WouldCutVolume(edge) || (Moves == Way::Smash && body.GetLastDamageByAttackID() == _attack))
        return false;
    if (Moves == Way::Smash)
        body.CrackVolumeAround(edge.New2, way.Unit(), blow, Pieces, fire);
    else
        body.TrySetOnFire(edge.New2, fire, Source);
    return true;
}

} // namespace tarnwick
