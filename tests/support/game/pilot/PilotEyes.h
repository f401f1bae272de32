#pragma once
#include "core/util/DrawnThings.h"
#include <map>
#include <optional>
#include <string>

namespace tarnwick
{

class Camera;
class Character;

/// Watches what the player would see of their own robot or ship while steering it. Detects when something hides it,
/// when the camera is inside something or too close, and when an object fills the picture. Also measures how smoothly
/// the robot's camera moves, and notices any camera that jumps away and back.
class PilotEyes
{
public:
    /// Call it in every frame, with the player's robot or ship if it has one. A single jump is a cut and no fault.
    void Follow(const Character* player, const std::string& level);
    /// Call it in every frame in which the player steers.
    void Look(const Character& player, const std::string& level);
    /// Call it in all frames in which the player does not steer. It ends any fault in progress.
    void Blink();
    /// True if there was a fault in the last frame.
    bool SeeFault() const { return _faultyFor.Frames > 0; }

    std::vector<std::string> Report() const;
    /// Faults that are more than a player should have to put up with. Empty if there are none.
    std::vector<std::string> Complaints() const;

private:
    enum Fault
    {
        Hidden,
        InsideSomething,
        OutOfPicture,
        OnHisNeck,
        Filled,
        Faults
    };
    struct Stretch
    {
        int Frames = 0, Longest = 0;
        std::string Where;
        void Count(bool isFaulty, const std::string& where);
    };
    struct Place
    {
        int Frames = 0;
        int Each[Faults] = {};
        std::string First;
        /// What hid the robot, and for how many frames.
        std::map<std::string, int> Culprits;
    };

    /// How the camera moves behind its robot.
    struct Motion
    {
        double Seconds = 0;
        /// Steps of one frame that are longer than `leap` and `longLeap`.
        int Leaps = 0, LongLeaps = 0;
        /// The sum of all changes between one step and the next, in metres. A steady glide adds nothing.
        double Roughness = 0;
        /// Along the axes of the camera's parent, and as seen from the robot's head. Empty if it was elsewhere.
        std::optional<Vector3> Place, Offset, Step;
        std::vector<std::pair<float, std::string>> Longest;
        void Count(const Vector3& place, const Vector3& offset, const std::string& where);
        void Forget() { Place.reset(), Step.reset(); }
    };

    struct View
    {
        const Camera* Through = nullptr;
        const Object* Parent = nullptr;
        const Character* Player = nullptr;
        Vector3 Eye, InParent, Body;
        bool IsNewShot = false;
    };
    struct Jump
    {
        int64_t Frame = 0;
        /// In the world, and along the axes of the camera's parent.
        Vector3 Way, Seen;
        const Object* Parent = nullptr;
    };

    DrawnThings _drawn;
    int _frames = 0, _lost = 0, _faulty = 0;
    int _counts[Faults] = {};
    /// `_lostFor` counts the first three faults, `_faultyFor` all of them.
    Stretch _lostFor, _faultyFor;
    std::map<std::string, Place> _places;
    Motion _motion;
    View _lastView;
    Jump _lastJump;
    /// Where and when the camera has jumped to and fro.
    std::vector<std::string> _jumps;
};

} // namespace tarnwick
