#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks at the first change of a level that has been beaten: it may have to be beaten again.
class ChangeLevelLosePlaytestDialog : public GamePanel
{
public:
    static void Describe(TypeOf<ChangeLevelLosePlaytestDialog>& type);

    void Show() { setOpen(true); }
    void Hide() override { setOpen(false); }
    void OnYesMakeChangesClicked();
    /// The level is as its file has it.
    void OnUndoChangesClicked();

private:
    void setOpen(bool isOpen);
};

} // namespace tarnwick
