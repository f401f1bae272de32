/*
 * Advances a frame number on a timer and shows that frame in the volume or among the child
 * objects. OnCreated counts the frames and resets the state, and OnFrame does the rest while
 * IsPlaying is set.
 */
#include "voxel/BasicAnimator.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"

namespace tarnwick
{

void BasicAnimator::Describe(TypeOf<BasicAnimator>& type)
{
    type.Field("Interval", &BasicAnimator::Interval);
    type.Field("PingPong", &BasicAnimator::PingPong);
    type.Field("Loop", &BasicAnimator::Loop);
    type.Field("RandomStartFrame", &BasicAnimator::RandomStartFrame);
    type.Field("PlayOnAwake", &BasicAnimator::PlayOnAwake);
    type.Field("IsPlaying", &BasicAnimator::IsPlaying);
    type.Field("CurrentFrame", &BasicAnimator::CurrentFrame);
    type.Method("Play", &BasicAnimator::Play);
    type.Method("Pause", &BasicAnimator::Pause);
    type.Method("Reset", &BasicAnimator::Reset);
}

// The order of the children decides which frame number each of them has. Upper and lower case make
// no difference.
std::vector<Object*> BasicAnimator::frameObjects() const
{
    std::vector<Object*> frames;
    for (Object* child : Self().Children())
        if (LowerCase(child->Name).starts_with("frame"))
            frames.push_back(child);
    return frames;
}

void BasicAnimator::OnCreated()
{
    _voxelObject = Find<Volume>();
    NumFrames = _voxelObject ? _voxelObject->NumFrames() : static_cast<int>(frameObjects().size());
    // Needs NumFrames for a random start, and clears IsPlaying, so PlayOnAwake has to be applied
    // afterwards.
    Reset();
    IsPlaying = PlayOnAwake;
}

void BasicAnimator::Reset()
{
    IsPlaying = false;
    _currentFrameTime = 0;
    CurrentFrame = RandomStartFrame ? Chance().Int(0, NumFrames - 1) : 0;
}

void BasicAnimator::OnFrame()
{
    if (NumFrames < 1 || !IsPlaying)
        return;
    _currentFrameTime += Time().Delta;
    if (_currentFrameTime < Interval)
        return;
    // Drops the excess time, so a slow frame advances the animation by one step at most.
    _currentFrameTime = 0;
    CurrentFrame += _dir;
    // With PingPong and 3 frames, the sequence is 0, 1, 2, 2, 1, 0, 1. Without Loop, it ends on
    // reaching 0 again.
    if (_dir < 0 && CurrentFrame <= 0)
    {
        _dir = 1;
        CurrentFrame = 0;
        if (!Loop)
            Reset();
    }
    else if (_dir > 0 && CurrentFrame >= NumFrames)
    {
        CurrentFrame = PingPong ? NumFrames - 1 : 0; // the last frame shows twice
        _dir = PingPong ? -1 : 1;
        // PingPong continues here, as the way back is still to come.
        if (!Loop && !PingPong)
            Reset();
    }
    showFrame();
}

void BasicAnimator::showFrame()
{
    if (_voxelObject)
        return _voxelObject->SetFrame(CurrentFrame);
    const std::vector<Object*> frames = frameObjects();
    for (int i = 0; i < static_cast<int>(frames.size()); ++i)
        frames[static_cast<size_t>(i)]->SetActive(i == CurrentFrame);
}

} // namespace tarnwick
