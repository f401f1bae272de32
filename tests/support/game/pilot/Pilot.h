#pragma once
#include "core/settings/DifficultyLevel.h"
#include "core/settings/DifficultyTier.h"
#include "tests/support/game/pilot/PilotEyes.h"
#include "tests/support/game/pilot/PilotFighter.h"
#include <chrono>

namespace tarnwick
{

class Button;

struct PilotOrders
{
    uint64_t Seed = 1;
    /// Which one, of the modes that have several: the id of a challenge, the number of a chapter, or who has a match: a
    /// server, or a backend.
    std::string Which;
    bool HasBackend() const { return Which.starts_with("http"); }
    /// A file, for a private match through a backend: the pilot with seed 1 makes it and leaves its code there, the
    /// others come with that. Empty for a match with strangers.
    std::string Friends;
    bool IsHost() const { return Seed == 1; }
    /// No faster than the clock, and with longer steps where it cannot keep up: others play, too.
    bool InRealTime = false;
    /// It stops when it has won so many, or its run is over. Each mode has its own measure for none.
    std::optional<int> Levels;
    /// Nothing hurts its robot: the one thing that it does to the game other than by input.
    bool Unhurt = false;
    /// In a ship it turns and shoots, but stays where it is.
    bool Still = false;
    /// The only one that it uses once it has bought it, and the first thing that it buys; None for whatever it has.
    WeaponType Weapon = WeaponType::None;
    /// An endless run begins there, with the points for all levels before it still to be spent; None for a new run.
    DifficultyTier Tier = DifficultyTier::None;
    /// The only arena that it is to meet in that tier: Crucible; or the level at which it goes on with the story:
    /// Story7. Empty for any.
    std::string Arena;
    /// Of that level, the section whose checkpoint it goes on from: atMess; or a folder with a save. Empty for its
    /// beginning.
    std::string Section;
    /// It dies and quits at each checkpoint of the story, and between two, and goes on from there.
    bool Returns = false;
    /// A folder in which it leaves a save of each checkpoint; may be empty.
    std::string Saves;
    /// Of the story.
    DifficultyLevel Difficulty = DifficultyLevel::Normal;
    /// A folder for a picture every few seconds; the game needs a window for that.
    std::string Pictures;
    int FramesBetweenPictures = 180;
    /// Only where the camera is at fault; see PilotEyes.
    bool OnlyFaults = false;
    /// A recording of what it hears; see PilotEars.
    std::string Sound;
    /// The game's own for none.
    std::string Language;
    /// Hears a line for each level; may be empty.
    std::function<void(const std::string&)> Tell;
};

/// Plays the game as a person would. It may read anything, and changes nothing but through keyboard and mouse; its
/// chance is its own, so the game takes the same course with it as with the same keys pressed by hand.
///
/// This class watches over a flight and has the skills that all modes need. A mode is a plain function that uses them,
/// frame after frame, until it is done; see PilotModes.h. Whatever waits throws GaveUp when the game has logged an
/// error, or nothing has moved on for three minutes of its time.
class Pilot
{
public:
    struct GaveUp : std::runtime_error
    {
        using std::runtime_error::runtime_error;
    };

    /// Before the game's scene is loaded. It seeds the game's chance too.
    Pilot(TestApp& game, PilotOrders orders);
    ~Pilot();

    TestApp& Game;
    const PilotOrders Orders;
    Random Whim;
    PilotHands Hands{Game};
    PilotLegs Legs{Hands, Whim};
    PilotFighter Fighter{Hands, Legs, Whim, Orders.Weapon};
    PilotEyes Eyes;

    int LevelsWon = 0, Deaths = 0;
    /// Errors, and whatever the game has missed: resources, states, sounds, texts.
    std::vector<std::string> Errors;

    /// Called in every frame: others that have a part in it.
    std::function<void()> Company;

    /// Plays a mode to its end. Giving up counts as an error.
    void Fly(void (*mode)(Pilot&));
    /// "2 levels won, 1 deaths, 0 errors".
    std::string Summary() const;
    /// What the worst frame took of one core, and what went on. Those in which a scene is loaded, or a picture taken,
    /// don't count.
    std::string LongestFrame() const;

    // Time.
    void Frame();
    void Wait(double seconds);
    /// `what` names it for the message, should it never come. `meanwhile` is done in each frame.
    void WaitFor(const std::string& what, const std::function<bool()>& condition,
                 const std::function<void()>& meanwhile = {});
    /// Something has been achieved: the three minutes begin anew.
    void MovedOn();
    int SecondsSinceItMovedOn() const;

    // The robot.
    /// The player's, while it lives and listens to its keys; else none.
    FirstPersonMover* Robot() const;
    /// Until it is that near, across the ground, or `unless` holds. Then it stands.
    void WalkTo(const std::string& what, const Vector3& goal, float near, const std::function<bool()>& unless = {});

    // Panels.
    /// Waits until there is such a button within its reach, and clicks it.
    void Press(const std::string& what, const std::function<bool(const Button&)>& fits);
    /// The button that calls a method of that name.
    void PressButton(const std::string& method);
    /// The button that shows the text of that id.
    void PressLabel(const std::string& textID);

private:
    const Button* findButton(const std::function<bool(const Button&)>& fits) const;
    void dismissTutorial();
    void hear(const LogEntry& entry);
    void watchRobots();
    void readLabels();
    void takePicture();
    void runFrame();
    void measure(double seconds);

    int _subscription = 0;
    int64_t _frames = 0, _movedOnAt = 0;
    std::chrono::steady_clock::time_point _lastFrame = std::chrono::steady_clock::now();
    std::string _doing = "its first task";
    double _longest = 0;
    std::string _longestWhen;
    Ref<Character> _body;
    int _enemies = 0;
};

} // namespace tarnwick
