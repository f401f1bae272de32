#include "robot/yard/YardWeapon.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "core/audio/WorldSounds.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void YardWeapon::Describe(TypeOf<YardWeapon>& type)
{
    type.Field("Moves", &YardWeapon::Moves);
    type.Field("Source", &YardWeapon::Source);
    type.Field("Fire", &YardWeapon::Fire);
    type.Field("EdgeStart", &YardWeapon::EdgeStart);
    type.Field("EdgeEnd", &YardWeapon::EdgeEnd);
    type.Field("Duration", &YardWeapon::Duration).AtLeast(0.05);
    type.Field("Pieces", &YardWeapon::Pieces);
    type.Field("Sparks", &YardWeapon::Sparks);
    type.Field("SwingSound", &YardWeapon::SwingSound);
    type.Field("HitSound", &YardWeapon::HitSound);
}

void YardWeapon::OnStarted() { Self().SetLocalScale(Vector3::One() * 0.0001f); }

void YardWeapon::sound(const std::string& name) const
{
    if (!name.empty())
        Neighbour<WorldSounds>().PlayAt(name, _target);
}

void YardWeapon::Strike(const Vector3& target, const Vector3& direction, float tilt)
{
    _target = target;
    _direction = direction.Unit();
    _tilt = tilt;
    _time = 0;
    _isDone = false;
    _attack = AttackManager::Instance()->GetNextAttackID();
    Self().SetActive(false); // it appears there, and does not fly in from its last strike
    Self().SetActive(true);
    Self().SetLocalScale(Vector3::One());
    pose(0);
    sound(SwingSound);
}

void YardWeapon::pose(float part)
{
    const float eased = part * part * (3 - 2 * part);
    const Vector3 right = Cross(Vector3::Up(), _direction).Unit(), up = Cross(_direction, right);
    if (Moves == Way::Thrust || Moves == Way::Touch)
    {
        constexpr float draw = 1.1f, through = 0.25f;
        const float reach = eased < 0.5f ? eased * 2 : 2 - eased * 2; // out and back
        const Vector3 tip = _target + _direction * (reach * (draw + (Moves == Way::Thrust ? through : 0)) - draw);
        Self().SetPose(tip - _direction * EdgeEnd, Quaternion::Look(up, _direction));
        return;
    }
    const float tilt = Moves == Way::Smash ? 90 : _tilt;
    const Vector3 side = right * -std::cos(tilt * DegreesToRadians) + up * std::sin(tilt * DegreesToRadians);
    const float from = Moves == Way::Smash ? 110.0f : 120.0f, to = Moves == Way::Smash ? -5.0f : -120.0f;
    const float angle = Lerp(from, to, Moves == Way::Smash ? part * part : eased) * DegreesToRadians;
    const Vector3 along = _direction * std::cos(angle) + side * std::sin(angle);
    const float reach = Moves == Way::Smash ? EdgeEnd : Lerp(EdgeStart, EdgeEnd, 0.6f);
    Self().SetPose(_target - _direction * reach, Quaternion::Look(Cross(_direction, side), along));
}

void YardWeapon::OnPhysicsStep()
{
    if (!IsStriking())
        return;
    const Vector3 last1 = edge(EdgeStart), last2 = edge(EdgeEnd);
    _time += Time().Step;
    const float part = std::min(1.0f, static_cast<float>(_time) / Duration);
    pose(part);
    if (!_isDone)
        hit(last1, last2);
    if (part < 1)
        return;
    _time = -1;
    Self().SetLocalScale(Vector3::One() * 0.0001f);
}

void YardWeapon::hit(const Vector3& last1, const Vector3& last2)
{
    constexpr int mostCuts = 4; // of a piece that belongs to nobody
    const Vector3 new1 = edge(EdgeStart), new2 = edge(EdgeEnd);
    const FireManager* fires = FireManager::Instance();
    const FireSpreadDefinition* fire = fires ? fires->GetFireSpreadDefinition(Fire) : nullptr;
    const Blow blow{_attack, nullptr, Source};
    Bounds swept;
    for (const Vector3& point : {last1, last2, new1, new2})
        swept.Add(point);
    for (MechBodyPart* body : App::Current().World.All<MechBodyPart>())
    {
        const Volume& volume = body->GetMyVolume();
        const Vector3 size = body->GetCurrentFrame()->Size().ToVector3() * volume.VoxelSize;
        const Bounds box = Bounds{{}, size}.Transformed(body->GetCurrentFrame()->Self().ToWorld());
        if (!box.Overlaps(swept) || (!body->GetOwner() && body->GetNumTimesCut() >= mostCuts))
            continue;
        bool struck = false;
        if (Moves == Way::Slash)
            struck = body->TryCutVolume({last1, last2, new1, new2}, blow, true, fire, true);
        else if (Moves == Way::Thrust)
            struck = _isDone = body->TryStabVolume(last2, new2, blow, 2, Fire, false);
        else if (body->WouldCutVolume({last1, last2, new1, new2}))
        {
            struck = _isDone = true;
            if (Moves == Way::Smash)
                body->CrackVolumeAround(new2, (new2 - last2).Unit(), blow, Pieces, fire);
            else
                body->TrySetOnFire(new2, fire, Source);
        }
        if (!struck)
            continue;
        if (Sparks)
        {
            Sparks->Self().SetPosition(box.ClosestPoint(Lerp(new1, new2, 0.6f)));
            Sparks->Self().SetForward((new2 - last2).Unit());
            Sparks->Rewind();
            Sparks->Play();
        }
        if (std::exchange(_heard, _attack) != _attack)
            sound(HitSound);
        if (_isDone)
            return;
    }
}

} // namespace tarnwick
