#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Lets the player choose a chapter, or go on.
class StoryModeChapterSelect : public GamePanel
{
public:
    void Show() { NotYet(); }
    void OnExitClicked() { NotYet(); }
};

} // namespace tarnwick
