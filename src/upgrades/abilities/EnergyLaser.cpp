#include "upgrades/abilities/EnergyLaser.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "match/AntiSpawnCampSphere.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// Keeps the scale above zero. Otherwise, a wall that touches the lens would make the beam disappear for good.
constexpr float leastBeamLength = 0.05f;
constexpr float humFadeOut = 0.1f;
} // namespace

void EnergyLaser::Describe(TypeOf<EnergyLaser>& type)
{
    type.Field("TimeBetweenBlinkFlips", &EnergyLaser::TimeBetweenBlinkFlips);
    type.Field("MinDistanceBetweenGroundParticles", &EnergyLaser::MinDistanceBetweenGroundParticles);
    type.Field("AllowInitialGroundParticles", &EnergyLaser::AllowInitialGroundParticles);
    type.Field("CylinderScaleBase", &EnergyLaser::CylinderScaleBase);
    type.Field("CylinderTip", &EnergyLaser::CylinderTip);
    type.Field("MeleeImpactArea", &EnergyLaser::MeleeImpactArea);
    type.Field("MinDistanceForFlyBySound", &EnergyLaser::MinDistanceForFlyBySound);
    type.Field("ShowOnActive", &EnergyLaser::ShowOnActive);
    type.Field("ShowOnWarmup", &EnergyLaser::ShowOnWarmup);
}

void EnergyLaser::SetAll(const std::vector<Ref<Object>>& transforms, bool active)
{
    for (Object* part : transforms)
        part->SetActive(active);
}

void EnergyLaser::SetWarmupBlinking()
{
    _isWarmingUp = true;
    ShowOnWarmup->SetActive(true);
    SetAll(ShowOnActive, false);
    AudioManager::Instance()->PlayOn("LaserWarmup", *CylinderScaleBase, 2);
}

void EnergyLaser::BlinkWarmingUp()
{
    ShowOnWarmup->SetActive(!ShowOnWarmup->IsActiveSelf());
    if (!ShowOnWarmup->IsActiveSelf())
        return;
    if (WorldAudioSource* beep = AudioManager::Instance()->PlayClipAtTransform(
            AudioLibrary::Instance()->LaserWarmupBeep, *CylinderScaleBase, 0, false, 2))
        beep->SetDopplerLevel(0);
}

void EnergyLaser::SetActive()
{
    _isWarmingUp = false;
    SetAll(ShowOnActive, true);
    ShowOnWarmup->SetActive(false);
    _numGroundParticles = 0;
    _hasPlayedFlyBySound = false;
    AudioManager& audio = *AudioManager::Instance();
    _laserOnIdleClip = audio.PlayClipAtPosition(AudioLibrary::Instance()->LaserOnIdle, CylinderScaleBase->Position());
    if (_laserOnIdleClip)
    {
        _laserOnIdleClip->SetMinDistance(0.5f);
        // After the sound has ended, its source plays other sounds.
        _laserOnIdleClip->SetDoneCallback(Callback<>(*this, [this] { _laserOnIdleClip = nullptr; }));
    }
    audio.PlayOn("LaserTurnOn", *CylinderScaleBase, 2);
}

void EnergyLaser::OnFrame()
{
    ScaleToRaycastHitCreateFire();
    const double now = Time().ServerTime();
    if (!_isWarmingUp || now <= _nextBlinkFlip)
        return;
    BlinkWarmingUp();
    _nextBlinkFlip = now + TimeBetweenBlinkFlips;
}

void EnergyLaser::OnDisabled()
{
    if (_laserOnIdleClip)
        _laserOnIdleClip->FadeOut(humFadeOut);
    _laserOnIdleClip = nullptr;
}

std::optional<Vector3> EnergyLaser::findWall() const
{
    App& app = App::Current();
    const uint32_t passed = 1u << app.Layers.Of("IgnoreDuringTwitchSpawnRaycast");
    std::array<Hit, 128> hits;
    const Cast beam = Cast::Along(CylinderScaleBase->Position(), CylinderScaleBase->Up()).In(~passed).WithTriggers();
    for (const Hit& hit : app.Get<Physics>().All(beam, hits))
        if (Tags::IsEnvironment(hit.What().Tag) || (hit.IsTrigger && hit.What().Find<AntiSpawnCampSphere>()))
            return hit.Point;
    return {};
}

void EnergyLaser::ScaleToRaycastHitCreateFire()
{
    Object& base = *CylinderScaleBase;
    const float length = Distance(base.Position(), CylinderTip->Position());
    const std::optional<Vector3> wall = findWall();
    if (!wall)
        return;
    const float distance = Distance(base.Position(), *wall);
    const Vector3 scale = base.LocalScale();
    base.SetLocalScale({scale.X, scale.Y / length * std::max(distance, leastBeamLength), scale.Z});
    if (_isWarmingUp ||
        (_numGroundParticles >= AllowInitialGroundParticles &&
         Distance(*wall, _lastGroundParticleLocation) <= MinDistanceBetweenGroundParticles.GetRandomValue()))
        return;
    GlobalFireParticleSystem::CreateGroundImpactVFX(*wall);
    _lastGroundParticleLocation = *wall;
    ++_numGroundParticles;
    hum(distance);
}

void EnergyLaser::hum(float beamLength)
{
    const FirstPersonMover* listener = CharacterTracker::Instance()->GetPlayerRobot();
    if (!_laserOnIdleClip || !listener)
        return;
    const Vector3 origin = CylinderScaleBase->Position(), ear = listener->Position();
    const Vector3 nearest = origin + CylinderScaleBase->Up() * Distance(ear, origin);
    _laserOnIdleClip->Self().SetPosition(nearest);
    if (_hasPlayedFlyBySound || Distance(nearest, ear) > MinDistanceForFlyBySound)
        return;
    _hasPlayedFlyBySound = true;
    if (beamLength <= MinDistanceForFlyBySound)
        return;
    if (WorldAudioSource* flyBy =
            AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->LaserFlyBy, *CylinderTip))
        flyBy->SetDopplerLevel(0);
}

} // namespace tarnwick
