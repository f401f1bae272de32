#pragma once
#include "engine/animation/Tween.h"
#include "engine/base/Random.h"
#include "engine/world/Clocks.h"
#include <functional>
#include <memory>

namespace tarnwick
{

/// The tweens of one App.
class Tweens
{
public:
    /// Created when a tween begins: the distance to cover, and the function that sets the value at a point of the way.
    struct Way
    {
        float Length;
        std::function<void(float)> Go;
        /// For a shake: reverts what Go did.
        std::function<void()> Undo;
    };
    /// The kind of shakes. A shake is applied on top of the other tweens: it is reverted before they advance, and
    /// applied again after them.
    static constexpr std::string_view Shake = "Shake";
    void Start(Object& owner, std::string_view kind, const TweenSettings& settings, std::function<Way(Object&)> begin,
               Callback<> done);
    void Stop(const Object& owner, std::string_view kind);
    void StopAll(const Object& owner);
    void Advance(const Clocks& time);

    /// A separate random generator, so that shaking does not affect the game's random numbers.
    Random Chance{1};

private:
    struct Running
    {
        Ref<Object> Owner;
        std::string Kind;
        TweenSettings Settings;
        std::function<Way(Object&)> Begin;
        Way Path;
        Callback<> Done;
        double Passed = 0;
        bool IsOver = false;
    };
    static void undo(Running& tween);
    static void advance(Running& tween, const Clocks& time);

    std::vector<std::unique_ptr<Running>> _running;
};

} // namespace tarnwick
