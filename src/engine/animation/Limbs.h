#pragma once
#include "engine/animation/AnimationClip.h"

namespace tarnwick
{

/// An arm or a leg: two bones and the hand or foot on them, as in its template, without any rotation. Paths are the
/// same as in clips. The position of each joint is relative to the previous one.
struct Limb
{
    std::string Upper, Lower, End;
    /// The hip is relative to the animator's own object; the shoulder, to the parent of both arms.
    Vector3 Root, Middle, Last;
    /// For a foot: the points on the sole that it rolls over, relative to the ankle.
    Vector3 Heel, Toe;
    /// For a hand: the centre of its grip.
    Vector3 Fist;
};

/// Lets clips specify only what a hand or foot does, and computes elbows and knees.
namespace Limbs
{
/// Used instead of a field name by the curves of a foot's steps. They hold the foot's position relative to its place in
/// the template, and its rotation: toes down, toes outwards, sideways.
constexpr const char* Step = "step";
/// The same for a hand: the position of the fist relative to the parent of both arms, and its rotation. A held object
/// points in the hand's forward direction.
constexpr const char* Reach = "reach";

/// Replaces the step curves of a foot with curves of the leg's bones that bring the foot there, no matter how the
/// animator's own object moves meanwhile.
void Walk(const Limb& leg, const AnimationClip& clip, std::vector<ClipCurve>& curves);
/// Does the same for a hand that reaches for something.
void Stretch(const Limb& arm, const AnimationClip& clip, std::vector<ClipCurve>& curves);
/// Makes a hand hold the object in the other hand, at a point relative to the other hand.
void Hold(const Limb& arm, const Limb& other, const Vector3& at, const AnimationClip& clip,
          std::vector<ClipCurve>& curves);
} // namespace Limbs

} // namespace tarnwick
