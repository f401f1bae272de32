#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells streamers below the arena that they can skip the level that waits above.
class TwitchSkipCurrentLevelHint : public GamePanel
{
public:
    static void Describe(TypeOf<TwitchSkipCurrentLevelHint>& type);
    void Initialize();
    void refreshVisibility();
    /// Called by a touch. With a keyboard, the key itself is used.
    void OnPressed();

private:
    static Routine showCommandsAfterIntroduction();

    bool _hasAddedEventListeners = false;
    Running _introduction;
};

} // namespace tarnwick
