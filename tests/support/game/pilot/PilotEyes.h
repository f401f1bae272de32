#pragma once
#include "core/util/DrawnThings.h"
#include <map>
#include <string>

namespace tarnwick
{

class FirstPersonMover;

/// Watches what the pilot's player sees of himself while he steers: whether his camera hides him, stands in something
/// or on his neck, or looks at something that fills the picture.
class PilotEyes
{
public:
    /// In every frame in which he steers.
    void Look(const FirstPersonMover& robot, const std::string& level);
    /// In every other one: no fault lasts longer than what he steers through.
    void Blink();
    /// In the last frame.
    bool SeeFault() const { return _faultyFor.Frames > 0; }

    std::vector<std::string> Report() const;
    /// What is more than a player should have to bear; empty for nothing.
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
        /// What hid him, and for how many frames.
        std::map<std::string, int> Culprits;
    };

    DrawnThings _drawn;
    int _frames = 0, _lost = 0, _faulty = 0;
    int _counts[Faults] = {};
    /// Of the first three faults, and of all.
    Stretch _lostFor, _faultyFor;
    std::map<std::string, Place> _places;
};

} // namespace tarnwick
