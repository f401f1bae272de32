#pragma once
#include "engine/animation/AnimationClip.h"

namespace tarnwick
{

/// An arm or a leg: two bones and what hangs on them, as its template stands without any rotation. The paths are those
/// of clips; each joint is counted from the one before.
struct Limb
{
    std::string Upper, Lower, End;
    /// The hip is counted from the animator's own object, the shoulder from what both arms hang on.
    Vector3 Root, Middle, Last;
    /// Of a foot, on the sole, counted from the ankle: what it rolls over.
    Vector3 Heel, Toe;
    /// Of a hand: the middle of its grip.
    Vector3 Fist;
};

/// Where clips say what a hand or foot does, and leave elbows and knees to themselves.
namespace Limbs
{
/// What curves of a foot's steps have in place of a field's name. They hold where it stands, counted from its place in
/// the template, and how it is turned: toes down, toes out, to the side.
constexpr const char* Step = "step";
/// The same for what a hand does: where its fist is, counted from what both arms hang on, and how it is turned. What it
/// holds points along its forward direction.
constexpr const char* Reach = "reach";

/// Replaces, among the curves of a clip, those of the foot's steps by those of the bones that take it there, whatever
/// the animator's own object does meanwhile.
void Walk(const Limb& leg, const AnimationClip& clip, std::vector<ClipCurve>& curves);
/// The same for a hand that reaches for something.
void Stretch(const Limb& arm, const AnimationClip& clip, std::vector<ClipCurve>& curves);
/// Lets a hand hold what the other hand has, at a point counted from that one.
void Hold(const Limb& arm, const Limb& other, const Vector3& at, const AnimationClip& clip,
          std::vector<ClipCurve>& curves);
} // namespace Limbs

} // namespace tarnwick
