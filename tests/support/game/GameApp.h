#pragma once
#include "engine/app/TestApp.h"
#include "net/schema/GameMode.h"

namespace tarnwick
{

class Sound;
class SoundSource;

/// The game with all its managers started, but no level, no panels and no session. Its mode is None.
class GameApp : public TestApp
{
public:
    GameApp();

    void SetMode(GameMode mode);
    /// Adds another manager. It replaces the manager that it derives from.
    template <class T>
    T& AddManager()
    {
        Types.Add<T>();
        return _managers->Add<T>();
    }

private:
    Ref<Object> _managers;
};

/// Counts the sounds that have started since this was added.
class Ears : public Component
{
public:
    /// Takes the sound's name in the library.
    int Heard(const std::string& sound);

    void OnLateFrame() override;

private:
    std::vector<const SoundSource*> _playing;
    std::vector<const Sound*> _begun;
};

} // namespace tarnwick
