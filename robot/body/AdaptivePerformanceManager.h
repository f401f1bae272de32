#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Character;
class MechBodyPart;

/// How often a burning frame of that many voxels, or more, may get a new mesh.
struct MinWaitBetweenChunkUpdatesForSize
{
    int FrameVolume = 0;
    float MinWait = 0;

    static void Describe(TypeOf<MinWaitBetweenChunkUpdatesForSize>& type);
};

/// Frames that took too long.
struct PerformanceMetricSamples
{
    int FramesBelow60FPS = 0, FramesBelow28FPS = 0, FramesBelow10FPS = 0;
    void Clear() { *this = {}; }
};

/// Saves work where the player will not miss it: robots that burn, and pieces that fall far away from what he looks at
/// while many robots fight. That, and how fast the game runs, is only measured on the experimental branch; otherwise no
/// piece is left out for being far away.
class AdaptivePerformanceManager : public Singleton<AdaptivePerformanceManager>
{
public:
    /// The smallest first.
    std::vector<MinWaitBetweenChunkUpdatesForSize> MinWaitBetweenChunkUpdatesForSizes;
    /// For pieces without a living robot that are smaller than all of those.
    float MinWaitForChunkUpdatesFoGarbageOnFire = 0;
    /// So near, everything falls; between this and the next, three of four.
    float AlwaysGenerateGarbageInDistanceFromCameraFocus = 0;
    float GenerateMinorGarbageInDistanceFromCameraFocus = 0;

    static void Describe(TypeOf<AdaptivePerformanceManager>& type);

    /// Seconds; -1 for none. The owner may be none.
    float GetMinWaitBetweenChunkUpdatesWhileOnFire(int volumeSize, Character* owner) const;
    bool ShouldSetFireToGarbageFromWeaponImpact(MechBodyPart* bodyPart, Character* damageOrigin,
                                                DamageSourceType damageSourceType) const;
    /// Whether what comes off falls to the ground, or is simply gone.
    bool ShouldCreateGarbageFromVoxelDestruction(MechBodyPart* bodyPart, Character* damageOrigin,
                                                 DamageSourceType damageSourceType) const;
    /// From what the player looks at.
    float GetDistanceToCameraFocus(const Vector3& position) const;

    /// 0 until something was measured.
    float GetRecentFPS() const { return static_cast<float>(_fpsCurrentAverageFps); }
    float GetRecentFrameTimeMs() const { return 1000 / GetRecentFPS(); }
    PerformanceMetricSamples& GetLongFrameCounts() { return _performanceMetricSamples; }
    void ResetLongFrameCounts() { _performanceMetricSamples.Clear(); }

    void OnFrame() override;

private:
    static constexpr double FpsMeasurePeriodSeconds = 0.5;

    Vector3 _mainCameraFocusPosition;
    bool _hasAlivePlayer = false;
    int _fpsFramesInSample = 0;
    double _fpsNextMeasureTime = 0;
    int _fpsCurrentAverageFps = 0;
    PerformanceMetricSamples _performanceMetricSamples;
};

} // namespace tarnwick
