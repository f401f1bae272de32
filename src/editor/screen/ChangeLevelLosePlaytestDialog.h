#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shown at the first change to a level that has been beaten. Warns that the level may have to be beaten again.
class ChangeLevelLosePlaytestDialog : public GamePanel
{
public:
    static void Describe(TypeOf<ChangeLevelLosePlaytestDialog>& type);

    void Show() { setOpen(true); }
    void Hide() override { setOpen(false); }
    void OnYesMakeChangesClicked();
    /// Reloads the level from its file.
    void OnUndoChangesClicked();

private:
    void setOpen(bool isOpen);
};

} // namespace tarnwick
