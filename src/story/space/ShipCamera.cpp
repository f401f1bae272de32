#include "story/space/ShipCamera.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "robot/character/CameraShaker.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

namespace
{
/// `FollowSpeed` after the ship is lost.
constexpr float levellingSpeed = 2;
} // namespace

void ShipCamera::Describe(TypeOf<ShipCamera>& type)
{
    type.Field("FollowSpeed", &ShipCamera::FollowSpeed);
    type.Field("MostLag", &ShipCamera::MostLag);
    type.Field("Lean", &ShipCamera::Lean);
    type.Field("Recoil", &ShipCamera::Recoil);
    type.Field("MostRecoil", &ShipCamera::MostRecoil);
    type.Field("Blow", &ShipCamera::Blow);
}

void ShipCamera::OnStarted()
{
    _ship = FindAbove<BattleCruiserController>();
    _lagging = Self().Parent()->Rotation();
}

void ShipCamera::OnLateFrame()
{
    const float seconds = Time().Delta;
    if (!_ship || seconds <= 0)
        return;
    const Quaternion ahead = Self().Parent()->Rotation();
    // When the ship is lost, the holder is level at once, however the ship was flying. The camera takes its time.
    const bool isAlive = _ship->IsAlive();
    _lagging = Slerp(_lagging, ahead, 1 - std::exp(-(isAlive ? FollowSpeed : levellingSpeed) * seconds));
    if (isAlive)
        _lagging = RotateTowards(ahead, _lagging, MostLag);
    const Quaternion behind = (ahead.Inverse() * _lagging).Unit();
    const float aside = std::clamp(DeltaAngle(0, YawOf(behind * Vector3::Forward())), -MostLag, MostLag);
    Self().SetLocalRotation(behind * Quaternion::AroundAxis(aside * Lean, Vector3::Forward()));

    const Vector3 fromBlows = _ship->GetVelocityFromBlows();
    const float blow = Distance(std::exchange(_lastFromBlows, fromBlows), fromBlows);
    if (CameraShaker* shaker = _ship->GetCameraShaker(); shaker && blow > Blow)
        shaker->ShakeCamera(std::min(blow / 60, 1.5f), 0.6f);
    const Vector3 velocity = _ship->GetVelocity();
    const Vector3 gained = (velocity - std::exchange(_lastVelocity, velocity)) / seconds;
    const Vector3 wanted = (Self().Parent()->DirectionToLocal(gained) * -Recoil).Limited(MostRecoil);
    _recoil = Lerp(_recoil, wanted, 1 - std::exp(-4 * seconds));
    Self().SetLocalPosition(_recoil);
    keepShipInSight();
}

void ShipCamera::keepShipInSight()
{
    const Camera* camera = _ship->GetPlayerCamera();
    if (!camera || !camera->Self().IsBelow(Self())) // in cutscenes it is elsewhere
        return _sight.Restore();
    const Matrix& ship = _ship->Self().Drawn();
    constexpr float wing = 5, near = 20;
    const Vector3 parts[] = {ship.Origin, ship.Point({wing, 0, 0}), ship.Point({-wing, 0, 0}),
                             ship.Point({0, 0, -wing})};
    _sight.Keep(*camera, ship.Origin, near, _ship->Self(), parts);
}

// --- Dust ---

void SpaceDust::Describe(TypeOf<SpaceDust>& type)
{
    type.Field("Count", &SpaceDust::Count);
    type.Field("Reach", &SpaceDust::Reach);
}

void SpaceDust::OnStarted()
{
    _ship = FindAbove<BattleCruiserController>();
    _grains = Find<ParticleSystem>();
}

void SpaceDust::OnFrame()
{
    if (!_ship || !_grains)
        return;
    const Vector3 middle = Position(), velocity = _ship->GetVelocity();
    while (_grains->Count() < std::min(Count, _grains->MaxCount))
        _grains->Emit({.Position = middle + Vector3(Chance().Float(-Reach, Reach), Chance().Float(-Reach, Reach),
                                                    Chance().Float(-Reach, Reach))});
    const auto wrapped = [this](float place, float centre)
    { return centre + Repeat(place - centre + Reach, 2 * Reach) - Reach; };
    for (Particle& grain : _grains->Particles())
    {
        // Each grain moves with the camera's object, and backwards as fast as the ship flies. It therefore stands still
        // in space, and is drawn as a streak that gets longer with the ship's speed.
        grain.Velocity = -velocity;
        grain.Remaining = grain.Lifetime;
        grain.Position = {wrapped(grain.Position.X, middle.X), wrapped(grain.Position.Y, middle.Y),
                          wrapped(grain.Position.Z, middle.Z)};
    }
}

// --- The horizon ---

void HorizonKeeper::Describe(TypeOf<HorizonKeeper>& type)
{
    type.Field("Strength", &HorizonKeeper::Strength);
    type.Field("MostSpeed", &HorizonKeeper::MostSpeed);
}

void HorizonKeeper::OnFrame()
{
    const Vector3 level = ProjectOnPlane(Vector3::Up(), Forward());
    const float flatness = level.Length(); // 0 if it flies straight up
    if (flatness < 0.2f)
        return;
    const float roll = std::atan2(Dot(level, Right()), Dot(level, Up())) * RadiansToDegrees;
    const float speed = std::clamp(roll * Strength, -MostSpeed, MostSpeed) * flatness;
    Self().Turn(-speed * Time().Delta, Vector3::Forward());
}

} // namespace tarnwick
