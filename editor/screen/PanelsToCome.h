#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

// Panels of the editor's screen that are still to be written. Their places are in panels/editor/LevelEditorUI.template.

/// The tree of level files.
class LevelEditorLevelFilesUI : public GamePanel
{
public:
    void Populate() { NotYet(); }
};

/// All that can be placed.
class LevelEditorLibraryUI : public GamePanel
{
public:
    void Populate() { NotYet(); }
};

/// A folder into which files can be dropped.
class LevelFolderDropTarget : public Component
{
public:
    /// The one below the pointer, or none.
    static LevelFolderDropTarget* GetTopDroppableObject()
    {
        NotYet();
        return nullptr;
    }
    void OnPointerEnter() { NotYet(); }
    void StopHighlighting() { NotYet(); }
    void OnDrop() { NotYet(); }
};

/// Names beside the pointer what is being dragged out of a list.
class DraggedItemDisplay : public GamePanel
{
public:
    void Show() { NotYet(); }
};

/// Asks before a level is left that has not been saved.
class SaveBeforeActionDialog : public GamePanel
{
public:
    void Show(const std::string& /*levelName*/, const Callback<>& onSaveFirstClicked,
              const Callback<>& /*onDiscardChangesClicked*/)
    {
        NotYet();
        onSaveFirstClicked(); // nothing is lost
    }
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

/// Puts levels together to a challenge.
class ChallengeConfigUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

/// A level's sets of enemies.
class DifficultyConfigurationPanel : public GamePanel
{
public:
    void Initialize() { NotYet(); }
    void HideIfOpen() { NotYet(); }
};

/// Lets another panel ask for a level.
class LevelEditorLevelSelectionUI : public GamePanel
{
};

/// Lets the author say what his level is like.
class LevelTagSelector : public GamePanel
{
};

class LevelEditorTypeDropDown : public Component
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
