#pragma once
#include "engine/ui/Label.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells players which of their saves could not be read and have been reset.
class SaveDataResetDialog : public GamePanel
{
public:
    /// The text that it has in the scene is kept, and the names are appended.
    Ref<Label> SaveFileLabel;

    static void Describe(TypeOf<SaveDataResetDialog>& type);
    void Show(const std::vector<std::string>& corruptFiles);
    void OnCloseButtonClicked() { Hide(); }
};

} // namespace tarnwick
