#pragma once
#include "engine/animation/Ease.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "tools/levels/Library.h"
#include "tools/levels/Script.h"

namespace tarnwick
{

/// What a line of an animation says, as far as it can be read without knowing the thing.
struct RecipeKey
{
    const RecipeLine* Line = nullptr;
    /// Start and duration in seconds.
    double Time = 0, Duration = 0;
    /// Names, separated by commas. Empty if the line only sets a time.
    std::string Who;
    tarnwick::Ease Ease = tarnwick::Ease::InOutSine;

    /// `Place` is a position in the level, `Move` is relative to the thing's original position.
    std::optional<Vector3> Place, Move;
    /// `Turn` is in degrees, relative to the thing's original rotation. `Face` is a place in the level to look at.
    std::optional<Vector3> Turn, Face;
    /// A factor of the thing's original scale.
    std::optional<Vector3> Scale;
    std::vector<std::pair<std::string, std::string>> Values;
    /// Calls, sounds and speech.
    std::vector<std::pair<AnimatedPropertyType, std::string>> Moments;
};

/// Reads the lines below an animation.
class KeyReader
{
public:
    /// Converts positions and directions of the recipe to those of the level.
    struct Frame
    {
        std::function<Vector3(const Vector3&)> Place;
        bool IsMirrored = false;
    };
    KeyReader(const RecipeNames& names, Random& chance, Frame frame)
        : _names(names), _chance(chance), _frame(std::move(frame))
    {
    }
    std::vector<RecipeKey> Read(const std::vector<RecipeLine>& lines);

private:
    void read(const std::vector<RecipeLine>& lines, const RecipeKey* above);
    RecipeKey keyOf(const RecipeLine& line, const RecipeKey* above);
    double timeOf(const std::string& word) const;
    void say(RecipeKey& key, const std::string& word, std::span<const std::string> arguments) const;
    double number(const std::string& word) const { return Calculate(word, _names, _chance); }

    const RecipeNames& _names;
    Random& _chance;
    const Frame _frame;
    std::vector<RecipeKey> _keys;
    /// When the previous line began, and when everything so far has ended.
    double _began = 0, _over = 0;
    std::string _who;
};

/// A thing that an animation moves, as it is placed in the level.
struct AnimatedThing
{
    int Index = 0;
    const Placeable* Kind = nullptr;
    const CustomInspectorValues* Values = nullptr;
    /// `Position` is that of the thing's foot, `Foot` the foot's offset from its origin.
    Vector3 Position, Foot;
    Quaternion Rotation;
    Vector3 Scale;
};

/// Turns keys into tracks.
class TrackMaker
{
public:
    /// Throws std::invalid_argument if the thing cannot do this.
    void Add(const RecipeKey& key, const AnimatedThing& thing);
    /// Makes the animation last at least until then.
    void LastUntil(double seconds) { _end = std::max(_end, frameOf(seconds)); }
    AnimatedTracks Finish();

private:
    static int frameOf(double seconds);
    /// A value that changes: the last one reached, and when.
    template <class T>
    struct Way
    {
        T Last;
        int Frame = 0;
        std::map<int, T> Stops;
    };
    /// A rotation in degrees, on top of the original rotation or of the direction it faces.
    struct Facing
    {
        Quaternion From;
        Vector3 Turn;
        Quaternion Rotation() const { return From * Quaternion::FromEuler(Turn); }
    };
    struct Moved
    {
        AnimatedThing Thing;
        Way<Vector3> Place, Scale;
        Way<Facing> Heading;
        std::map<std::pair<std::string, std::string>, Way<Vector3>> Numbers;
        std::map<std::pair<std::string, std::string>, std::map<int, bool>> Flags;
        std::map<AnimatedPropertyType, std::map<int, std::string>> Moments;
    };
    template <class T, class Mix>
    static void go(Way<T>& way, const RecipeKey& key, const T& to, int leastSteps, Mix mix);
    void setValue(Moved& moved, const RecipeKey& key, const std::string& field, const std::string& text);
    static void addMoment(Moved& moved, const RecipeKey& key, AnimatedPropertyType type, const std::string& what);
    void write(const Moved& moved);

    std::map<int, Moved> _moved;
    int _end = 0;
    AnimatedTracks _tracks;
};

} // namespace tarnwick
