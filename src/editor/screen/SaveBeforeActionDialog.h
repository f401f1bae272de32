#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Shown when a player is about to leave a level with unsaved changes.
class SaveBeforeActionDialog final : public GamePanel
{
public:
    Ref<Label> CurrentLevelName;

    static void Describe(TypeOf<SaveBeforeActionDialog>& type);

    void Show(const std::string& levelName, const Callback<>& onSaveFirstClicked,
              const Callback<>& onDiscardChangesClicked);
    void Hide() override;

    void OnSaveFirstClicked() { answer(_onSaveFirstClicked); }
    void OnDiscardChangesClicked() { answer(_onDiscardChangesClicked); }
    void OnCancelClicked() { Hide(); }

private:
    void answer(Callback<> chosen);

    Callback<> _onSaveFirstClicked, _onDiscardChangesClicked;
};

} // namespace tarnwick
