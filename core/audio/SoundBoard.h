#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

/// A board with a button for every sound and track of the library, to listen to them one by one: `./play --scene
/// Sounds`.
class SoundBoard : public Component
{
public:
    /// Copied for each name.
    Ref<Object> Key;
    Ref<Object> Sounds, Tracks;
    /// How many sounds play, and by what the player plays them.
    Ref<Label> State;

    static void Describe(TypeOf<SoundBoard>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    void addKey(Object& list, const std::string& name, std::function<void()> play);
};

} // namespace tarnwick
