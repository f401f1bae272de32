#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MeleeImpactArea;
class WorldAudioSource;

/// The beam of EnergyLaserAbility. It ends at the first wall or floor, leaves fire there, and hums along its entire
/// length.
class EnergyLaser : public Component
{
public:
    /// Seconds between two changes of the blinking warning light.
    float TimeBetweenBlinkFlips = 0.1f;
    /// The distance between its marks on the ground.
    MinMaxRange MinDistanceBetweenGroundParticles;
    /// The number of marks at the beginning that may be closer together.
    int AllowInitialGroundParticles = 0;
    /// The beam starts here and runs along this object's up axis. The scale of the object determines its length.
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
