#pragma once
#include "engine/app/TestApp.h"
#include "net/schema/GameMode.h"

namespace tarnwick
{

class Sound;
class SoundSource;

/// A game with all its managers brought up, and nothing else: no level, no panels, no session. Its mode is None.
class GameApp : public TestApp
{
public:
    GameApp();

    void SetMode(GameMode mode);
    /// One more beside the managers. A manager takes the place of the one that it derives from.
    template <class T>
    T& AddManager()
    {
        Types.Add<T>();
        return _managers->Add<T>();
    }

private:
    Ref<Object> _managers;
};

/// Counts the sounds that have begun since it was added.
class Ears : public Component
{
public:
    /// By its name in the library.
    int Heard(const std::string& sound);

    void OnLateFrame() override;

private:
    std::vector<const SoundSource*> _playing;
    std::vector<const Sound*> _begun;
};

} // namespace tarnwick
