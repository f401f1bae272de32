#include "engine/animation/Animation.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipReader.h"
#include "engine/animation/ControllerReader.h"
#include "engine/animation/LegSolver.h"
#include "engine/animation/Tweens.h"
#include "engine/base/Files.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// A phone may wake up after hours. The events of all that time must not be raised.
constexpr float longestFrame = 1;
} // namespace

void AddAnimationTypes(Types& types) { types.Add<Animator, LegSolver, TweenSettings>(); }

Animation::Animation(App& app) : _app(app), _tweens(std::make_unique<Tweens>())
{
    using Path = std::filesystem::path;
    app.Resources.AddLoader<PoseBook>(
        {".poses"},
        [](App& from, const Path& file)
        {
            std::string name = DataName(from, file);
            return ClipReader(from, name).ReadPoses(ParseJson(Files::ReadText(file.string()), name));
        });
    app.Resources.AddLoader<AnimationClip>({".clip"},
                                           [](App& from, const Path& file)
                                           {
                                               std::string name = DataName(from, file);
                                               return ClipReader(from, name)
                                                   .ReadClip(ParseJson(Files::ReadText(file.string()), name),
                                                             file.stem().string());
                                           });
    app.Resources.AddLoader<AnimatorController>(
        {".animator"}, [](App& from, const Path& file)
        { return ControllerReader(from, DataName(from, file)).Read(Files::ReadText(file.string())); });
}

Animation::~Animation() = default;

void Animation::Remove(Animator& animator)
{
    std::replace(_animators.begin(), _animators.end(), &animator, static_cast<Animator*>(nullptr));
}

void Animation::Remove(LegSolver& leg)
{
    std::replace(_legs.begin(), _legs.end(), &leg, static_cast<LegSolver*>(nullptr));
}

void Animation::OnTickAnimators()
{
    // Animators that are added now are first updated in the next tick.
    const size_t count = _animators.size();
    // Nobody has seen the bones before their first pose. If a tick moved them there, they would be drawn on their way.
    _app.Time.InStep = false;
    for (size_t i = 0; i < count; ++i)
        if (Animator* animator = _animators[i]; animator && animator->Rate == AnimatorRate::Tick && animator->_isNew)
            animator->advance(*this, 0);
    _app.Time.InStep = true;
    for (size_t i = 0; i < count; ++i)
        if (Animator* animator = _animators[i]; animator && animator->Rate == AnimatorRate::Tick)
            animator->advance(*this, _app.Time.Step);
    for (size_t i = 0, legs = _legs.size(); i < legs; ++i)
        if (LegSolver* leg = _legs[i])
            _app.World.Guard(*leg, "Solve", [&] { leg->Solve(); });
}

void Animation::OnAnimate()
{
    _tweens->Advance(_app.Time);
    const size_t count = _animators.size();
    for (size_t i = 0; i < count; ++i)
        if (Animator* animator = _animators[i])
        {
            if (animator->Rate == AnimatorRate::Frame)
                animator->advance(*this, _app.Time.Delta);
            else if (animator->Rate == AnimatorRate::Unscaled)
                animator->advance(*this, std::min(_app.Time.UnscaledDelta, longestFrame));
            else if (animator->_isNew) // created between two ticks, and about to be drawn
                animator->advance(*this, 0);
        }
    // An event of a clip may have switched on others, which are also about to be drawn. There is a limit in case they
    // switch each other on again and again.
    for (size_t i = count, most = 2 * count + 100; i < _animators.size() && i < most; ++i)
        if (Animator* animator = _animators[i]; animator && animator->_isNew)
            animator->advance(*this, 0);
    std::erase(_animators, nullptr);
    std::erase(_legs, nullptr);
}

void Animation::Room::Clear(size_t targets)
{
    Sampled.resize(targets);
    Layer.assign(targets, {});
    Whole.assign(targets, {});
    LayerWeights.assign(targets, 0);
    Weights.assign(targets, 0);
}

void Animation::LogOnce(const std::string& text)
{
    if (_logged.insert(text).second)
        _app.Log.Error(text);
}

} // namespace tarnwick
