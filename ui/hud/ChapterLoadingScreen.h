#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Covers the screen while a chapter is loaded.
class ChapterLoadingScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
