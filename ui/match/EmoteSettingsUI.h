#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Lets the player choose his emotes and their voice.
class EmoteSettingsUI : public GamePanel
{
public:
    void Show() { NotYet(); }
    bool IsEmoteLibraryOpen() const
    {
        NotYet();
        return false;
    }
    void HideEmoteLibraryUI() { NotYet(); }
};

} // namespace tarnwick
