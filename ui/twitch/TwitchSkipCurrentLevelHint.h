#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells the streamer, while he is below the arena, that he may skip the level that waits above.
class TwitchSkipCurrentLevelHint : public GamePanel
{
public:
    static void Describe(TypeOf<TwitchSkipCurrentLevelHint>& type);
    void Initialize();
    void refreshVisibility();
    /// By a finger; keys need no hint to press.
    void OnPressed();

private:
    static Routine showCommandsAfterIntroduction();

    bool _hasAddedEventListeners = false;
    Running _introduction;
};

} // namespace tarnwick
