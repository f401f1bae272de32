#pragma once
#include "core/settings/DifficultyLevel.h"
#include "core/settings/DifficultyTier.h"
#include "tests/support/game/pilot/PilotEyes.h"
#include "tests/support/game/pilot/PilotFighter.h"
#include <chrono>

namespace tarnwick
{

class Button;
class PilotStray;

struct PilotOrders
{
    uint64_t Seed = 1;
    /// Selects one in modes that have several: the id of a challenge, the number of a chapter, or the address of a
    /// server or a backend.
    std::string Which;
    bool HasBackend() const { return Which.starts_with("http"); }
    /// A file, used for private matches through a backend. The pilot with seed 1 creates the match and writes its code
    /// to the file, and the others join with that code. Empty for a match with strangers.
    std::string Friends;
    bool IsHost() const { return Seed == 1; }
    /// Runs in real time, with longer steps if the machine is too slow. Needed when others play, too.
    bool InRealTime = false;
    int FramesASecond = 60;
    /// Plays with two thumbs on a touch screen, instead of keyboard and mouse.
    bool Touches = false;
    /// Now and then, a frame takes up to a second.
    bool Hiccups = false;
    /// Stops after winning this many levels, or when the run is over. If null, each mode has its own default.
    std::optional<int> Levels;
    /// Ends the flight after this much game time. If null, it goes on to its end.
    std::optional<int> Minutes;
    /// Makes the robot invulnerable. This is the only thing that the pilot changes in the game other than by input.
    bool Unhurt = false;
    /// In a ship, the pilot turns and shoots, but does not move.
    bool Still = false;
    /// Now and then, it does what a careless player does, and looks for edges over nothing; see PilotStray.
    bool Strays = false;
    /// The first weapon that it buys, and the only one that it uses from then on. None for any weapon.
    WeaponType Weapon = WeaponType::None;
    /// Starts an endless run at this tier, with the points for all earlier levels to spend. None for a new run.
    DifficultyTier Tier = DifficultyTier::None;
    /// The only arena to play in that tier, such as Crucible, the level at which to continue the story, such as
    /// Story7, or the only challenge to play with friends. Empty for any.
    std::string Arena;
    /// The section of that level whose checkpoint to continue from, such as atMess. Empty for the beginning. In every
    /// mode, it can also be a folder with a save.
    std::string Section;
    /// In chapters 3 to 5, the flight ends at the next checkpoint.
    bool EndsAtCheckpoint = false;
    /// Dies and quits at each checkpoint of the story, and again between checkpoints, and continues from there.
    bool Returns = false;
    /// A folder for a save of each checkpoint, and of the end of the flight. Optional.
    std::string Saves;
    /// For the story.
    DifficultyLevel Difficulty = DifficultyLevel::Normal;
    /// A folder for a picture every few seconds. The game needs a window for that.
    std::string Pictures;
    /// Zero for a picture every three seconds.
    int FramesBetweenPictures = 0;
    /// Draws these frames without saving them, to measure the memory of the game alone.
    bool OnlyDraws = false;
    /// Takes pictures only when the camera is at fault; see PilotEyes.
    bool OnlyFaults = false;
    /// Looks for patches of the picture that only change for some frames; see PilotFlashes. The game needs a window for
    /// that.
    bool Flashes = false;
    /// A file to record what the pilot hears; see PilotEars.
    std::string Sound;
    /// Empty for the game's default.
    std::string Language;
    /// Receives a line for each level. Optional.
    std::function<void(const std::string&)> Tell;
};

/// Plays the game as a person would. It can read everything, but changes things only by keyboard and mouse, or by
/// touch. It has its own random numbers, so the game runs exactly as if the same keys had been pressed by hand.
///
/// This class supervises a flight and has the skills that all modes need. A mode is a plain function that uses them,
/// frame after frame, until it is done; see PilotModes.h. Every function that waits throws GaveUp if the game has
/// logged an error, or if there has been no progress for three minutes of game time.
class Pilot
{
public:
    struct GaveUp : std::runtime_error
    {
        using std::runtime_error::runtime_error;
    };
    /// Thrown to end the flight early, without an error.
    struct Landed
    {
    };

    /// Call it before the game's scene is loaded. It also seeds the game's random numbers.
    Pilot(TestApp& game, PilotOrders orders);
    ~Pilot();

    TestApp& Game;
    const PilotOrders Orders;
    Random Whim;
    PilotHands Hands{Game, Orders.Touches, Orders.Seed + 3000};
    PilotLegs Legs{Hands, Whim};
    PilotFighter Fighter{Hands, Legs, Whim, Orders.Weapon};
    PilotEyes Eyes;
    /// Null unless its orders say that it strays.
    const std::unique_ptr<PilotStray> Stray;

    int LevelsWon = 0, Deaths = 0;
    /// Errors, and everything that the game could not find: resources, states, sounds, texts.
    std::vector<std::string> Errors;

    /// Called in every frame, for others who take part.
    std::function<void()> Company;

    /// "(1, 2, 3)", as in its reports.
    static std::string PlaceOf(const Vector3& at);

    /// Plays a mode to its end. Giving up counts as an error.
    void Fly(void (*mode)(Pilot&));
    /// "2 levels won, 1 deaths, 0 errors".
    std::string Summary() const;
    /// Describes the frame that took the most processor time on the main thread, and what the pilot was doing. Frames
    /// that load a scene or take a picture do not count.
    std::string LongestFrame() const;
    double SecondsOfLongestFrame() const { return _longest; }

    // Time.
    void Frame();
    /// The time begins when the hands have let go of what they clicked on.
    void Wait(double seconds);
    /// `what` describes the condition in the error message. `meanwhile` steers, and is called in each frame in which
    /// the pilot does not stray.
    void WaitFor(const std::string& what, const std::function<bool()>& condition,
                 const std::function<void()>& meanwhile = {});
    /// Reports progress, which restarts the three minutes.
    void MovedOn();
    int SecondsSinceItMovedOn() const;

    // The robot.
    /// Returns the player's robot, or null if it is dead or does not accept input.
    FirstPersonMover* Robot() const;
    /// Walks until it is that near, not counting height, or until `unless` is true. Then it stops.
    void WalkTo(const std::string& what, const Vector3& goal, float near, const std::function<bool()>& unless = {});

    // Panels.
    /// Waits until such a button can be clicked, and clicks it.
    void Press(const std::string& what, const std::function<bool(const Button&)>& fits);
    /// Presses the button that calls a method with that name.
    void PressButton(const std::string& method);
    /// Presses the button that shows the text with that id.
    void PressLabel(const std::string& textID);

private:
    const Button* findButton(const std::function<bool(const Button&)>& fits) const;
    void dismissTutorial();
    void hear(const LogEntry& entry);
    void watchRobots();
    void readLabels();
    void takePicture();
    void moveHands();
    double lengthOfFrame();
    void runFrame();
    void measure(double seconds);

    int _subscription = 0;
    int64_t _frames = 0;
    /// The game may have run for a while before.
    const double _beganAt = Game.Time.UnscaledNow;
    double _movedOnAt = _beganAt;
    /// Its own, so that the same seed plays in the same way with long frames and without.
    Random _hiccups{Orders.Seed + 2000};
    std::chrono::steady_clock::time_point _lastFrame = std::chrono::steady_clock::now();
    std::string _doing = "its first task";
    double _longest = 0;
    std::string _longestWhen;
    Ref<Character> _body;
    int _enemies = 0;
};

} // namespace tarnwick
