#pragma once
#include "engine/app/Engine.h"

namespace tarnwick
{

/// A whole game without a window for tests: exact frames, repeatable chance, an empty save folder that is gone afterwards.
/// It is the current App while it lives; with several, wrap what concerns one into App::Entered.
class TestApp : public App
{
public:
    explicit TestApp(EngineOptions options = {});
    ~TestApp() override;

    /// So many frames of a sixtieth, each with one tick.
    void Frames(int count = 1);
    void RunFor(double seconds) { Frames(static_cast<int>(seconds * 60 + 0.5)); }
    /// Runs frames until it is true; false when that takes longer.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    /// Errors and exceptions that were logged. A test that expects some clears them.
    std::vector<std::string> Errors;

private:
    std::optional<Entered> _here;
};

} // namespace tarnwick
