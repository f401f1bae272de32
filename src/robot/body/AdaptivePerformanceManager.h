#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Character;
class MechBodyPart;

/// The minimum time between two mesh updates of a burning frame that has at least this many voxels.
struct MinWaitBetweenChunkUpdatesForSize
{
    int FrameVolume = 0;
    float MinWait = 0;

    static void Describe(TypeOf<MinWaitBetweenChunkUpdatesForSize>& type);
};

/// Numbers of frames that took too long. Nothing counts them, so they are always 0.
struct PerformanceMetricSamples
{
    int FramesBelow60FPS = 0, FramesBelow28FPS = 0, FramesBelow10FPS = 0;
    void Clear() { *this = {}; }
};

/// Saves work where players will not notice: for burning robots, and for pieces that fall far from where the player is
/// looking while many robots fight. The frame rate, and whether the player is alive, are only tracked on the
/// experimental branch. Without it, no piece is skipped for being far away.
class AdaptivePerformanceManager : public Singleton<AdaptivePerformanceManager>
{
public:
    /// Sorted by size, smallest first.
    std::vector<MinWaitBetweenChunkUpdatesForSize> MinWaitBetweenChunkUpdatesForSizes;
    /// For pieces without a living robot that are smaller than all these entries.
    float MinWaitForChunkUpdatesFoGarbageOnFire = 0;
    /// Closer than this, all pieces fall. Between this distance and the next, three out of four do.
    float AlwaysGenerateGarbageInDistanceFromCameraFocus = 0;
    float GenerateMinorGarbageInDistanceFromCameraFocus = 0;

    static void Describe(TypeOf<AdaptivePerformanceManager>& type);

    /// In seconds. -1 for no minimum. `owner` can be null.
    float GetMinWaitBetweenChunkUpdatesWhileOnFire(int volumeSize, Character* owner) const;
    bool ShouldSetFireToGarbageFromWeaponImpact(MechBodyPart* bodyPart, Character* damageOrigin,
                                                DamageSourceType damageSourceType) const;
    /// True if severed pieces fall to the ground. Otherwise they just disappear.
    bool ShouldCreateGarbageFromVoxelDestruction(MechBodyPart* bodyPart, Character* damageOrigin,
                                                 DamageSourceType damageSourceType) const;
    /// Distance from the point that the player is looking at.
    float GetDistanceToCameraFocus(const Vector3& position) const;

    /// 0 until it has been measured.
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
