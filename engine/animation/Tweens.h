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
    /// What a tween does once it begins: how far it has to go, and how it puts the thing somewhere on the way.
    struct Way
    {
        float Length;
        std::function<void(float)> Go;
        /// Of a shake: takes back what Go did.
        std::function<void()> Undo;
    };
    /// Lies on top of the others: it is taken back before they go on, and comes last.
    static constexpr std::string_view Shake = "Shake";
    void Start(Object& owner, std::string_view kind, const TweenSettings& settings, std::function<Way(Object&)> begin,
               Callback<> done);
    void Stop(const Object& owner, std::string_view kind);
    void StopAll(const Object& owner);
    bool IsRunning(const Object& owner) const;
    void Advance(const Clocks& time);

    /// Of its own, so that shaking does not change what the game draws.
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
