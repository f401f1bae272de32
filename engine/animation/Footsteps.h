#pragma once
#include "engine/animation/AnimationClip.h"

namespace tarnwick
{

/// A leg of two bones and a foot, as its template stands: for clips that say where the foot is and leave the rest to
/// the knee. The paths are those of clips; each joint is counted from the one before, the hip from the animator's own
/// object.
struct Leg
{
    std::string Thigh, Shin, Foot;
    Vector3 Hip, Knee, Ankle;
    /// On the sole, counted from the ankle: what the foot rolls over.
    Vector3 Heel, Toe;
};

namespace Footsteps
{
/// What curves of a step have in place of a field's name. They hold where a foot stands, counted from its place in the
/// template, and how it is turned: toes down, toes out, to the side.
constexpr const char* Marker = "step";

/// Replaces, among the curves of a clip, those of the foot's steps by those of the bones that take it there, whatever
/// the animator's own object does meanwhile.
void Walk(const Leg& leg, const AnimationClip& clip, std::vector<ClipCurve>& curves);
} // namespace Footsteps

} // namespace tarnwick
