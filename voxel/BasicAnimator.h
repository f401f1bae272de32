#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Shows the frames of its volume one after another. Without a volume it switches its children named "Frame…" instead.
class BasicAnimator : public Component
{
public:
    float Interval = 0.1f;
    /// Back down after the last frame.
    bool PingPong = false;
    bool Loop = true;
    /// Never the last one.
    bool RandomStartFrame = false;
    bool PlayOnAwake = true;
    bool IsPlaying = false;
    int CurrentFrame = 0;
    int NumFrames = 0;

    static void Describe(TypeOf<BasicAnimator>& type);
    void Play() { IsPlaying = true; }
    void Pause() { IsPlaying = false; }
    /// Stops at the first frame; it is shown when playing goes on.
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
