#pragma once
#include "engine/animation/Ease.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "tools/levels/Library.h"
#include "tools/levels/Script.h"

namespace tarnwick
{

/// What a line of an animation says, as far as that can be known without the thing.
struct RecipeKey
{
    const RecipeLine* Line = nullptr;
    /// Seconds: when it begins, and how long it takes.
    double Time = 0, Duration = 0;
    /// Names, with commas. Empty where the animation only goes on until then.
    std::string Who;
    tarnwick::Ease Ease = tarnwick::Ease::InOutSine;

    /// In the level; or counted from where the thing stands.
    std::optional<Vector3> Place, Move;
    /// Degrees, counted from how the thing stands; or a place in the level that it looks at.
    std::optional<Vector3> Turn, Face;
    /// Times its own.
    std::optional<Vector3> Scale;
    std::vector<std::pair<std::string, std::string>> Values;
    /// Calls, sounds and words.
    std::vector<std::pair<AnimatedPropertyType, std::string>> Moments;
};

/// Reads the lines below an animation.
class KeyReader
{
public:
    /// Says what a place, or a way, of the recipe is in the level.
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
    /// When the line above began, and when all above is over.
    double _began = 0, _over = 0;
    std::string _who;
};

/// A thing that an animation moves, as it stands in the level.
struct AnimatedThing
{
    int Index = 0;
    const Placeable* Kind = nullptr;
    const CustomInspectorValues* Values = nullptr;
    /// Of its foot, which lies so far from its origin.
    Vector3 Position, Foot;
    Quaternion Rotation;
    Vector3 Scale;
};

/// Makes tracks of keys.
class TrackMaker
{
public:
    /// Throws std::invalid_argument for what the thing cannot do.
    void Add(const RecipeKey& key, const AnimatedThing& thing);
    /// It lasts until then, whatever happens in it.
    void LastUntil(double seconds) { _end = std::max(_end, frameOf(seconds)); }
    AnimatedTracks Finish();

private:
    static int frameOf(double seconds);
    /// A value on its way: where it has come to, and when.
    template <class T>
    struct Way
    {
        T Last;
        int Frame = 0;
        std::map<int, T> Stops;
    };
    /// Degrees of its own on top of how it stood, or looked.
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
