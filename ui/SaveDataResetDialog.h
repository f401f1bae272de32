#pragma once
#include "engine/ui/Label.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells the player which of his saves could not be read and were begun anew.
class SaveDataResetDialog : public GamePanel
{
public:
    /// Its text in the scene comes before the names.
    Ref<Label> SaveFileLabel;

    static void Describe(TypeOf<SaveDataResetDialog>& type);
    void Show(const std::vector<std::string>& corruptFiles);
    void OnCloseButtonClicked() { Hide(); }
};

} // namespace tarnwick
