#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Plays the frames of its volume as an animation. Without a volume, it activates its children named "Frame…" one after
/// another instead.
class BasicAnimator : public Component
{
public:
    float Interval = 0.1f;
    /// After the last frame, plays backwards to the first.
    bool PingPong = false;
    bool Loop = true;
    /// Starts at a random frame, but never at the last one.
    bool RandomStartFrame = false;
    bool PlayOnAwake = true;
    bool IsPlaying = false;
    int CurrentFrame = 0;
    int NumFrames = 0;

    static void Describe(TypeOf<BasicAnimator>& type);
    void Play() { IsPlaying = true; }
    void Pause() { IsPlaying = false; }
    /// Stops and goes back to the start frame. That frame only shows once playback continues.
    void Reset();

    void OnCreated() override;
    void OnFrame() override;

private:
    std::vector<Object*> frameObjects() const;
    void showFrame();

    Ref<Volume> _voxelObject;
    float _currentFrameTime = 0;
    int _dir = 1;
};

} // namespace tarnwick
