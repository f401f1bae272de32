#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

// Panels of the editor's screen that are still to be written. Their places are in panels/editor/LevelEditorUI.template.

/// All that can be placed.
class LevelEditorLibraryUI : public GamePanel
{
public:
    void Populate() { NotYet(); }
};

class LevelPublishDialog : public GamePanel
{
public:
    void Show() { NotYet(); }
    bool HasEnoughLastBotStandingElementsToPlaytest() const
    {
        NotYet();
        return true;
    }
};

/// Lets the author say what his level is like.
class LevelTagSelector : public GamePanel
{
public:
    void Show(const Callback<const std::string&>& /*selectedCallback*/) { NotYet(); }
};

} // namespace tarnwick
