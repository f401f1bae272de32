#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MeleeImpactArea;
class WorldAudioSource;

/// The beam of EnergyLaserAbility. It ends at the first wall or floor, leaves fire there, and hums along its whole
/// length.
class EnergyLaser : public Component
{
public:
    /// Seconds between two changes of the light that warns of it.
    float TimeBetweenBlinkFlips = 0.1f;
    /// How far apart its marks on the ground are.
    MinMaxRange MinDistanceBetweenGroundParticles;
    /// The first marks may be nearer.
    int AllowInitialGroundParticles = 0;
    /// The beam goes up from here, and is as long as that object's scale makes it.
    Ref<Object> CylinderScaleBase;
    Ref<Object> CylinderTip;
    Ref<tarnwick::MeleeImpactArea> MeleeImpactArea;
    float MinDistanceForFlyBySound = 0;
    std::vector<Ref<Object>> ShowOnActive;
    Ref<Object> ShowOnWarmup;

    static void Describe(TypeOf<EnergyLaser>& type);

    void SetWarmupBlinking();
    void BlinkWarmingUp();
    void SetActive();

    void OnFrame() override;
    void OnDisabled() override;

private:
    static void SetAll(const std::vector<Ref<Object>>& transforms, bool active);
    void ScaleToRaycastHitCreateFire();
    std::optional<Vector3> findWall() const;
    void hum(float beamLength);

    bool _isWarmingUp = false;
    double _nextBlinkFlip = 0;
    Vector3 _lastGroundParticleLocation;
    int _numGroundParticles = 0;
    Ref<WorldAudioSource> _laserOnIdleClip;
    bool _hasPlayedFlyBySound = false;
};

} // namespace tarnwick
