#pragma once
#include "level/timeline/AnimatedPropertyTrack.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
struct LevelFileEntry;

/// Asks before the editor deletes something, and names what that would be. Each list has one thing or more in it.
/// Whoever confirms gets what the question named: hand over a callback that has its own copy of the list where that may
/// change meanwhile.
class DeleteConfirmationDialog final : public GamePanel
{
public:
    Ref<Label> ActionDescription;

    static void Describe(TypeOf<DeleteConfirmationDialog>& type);

    void Show(const std::string& actionText, const Callback<>& onConfirmDeleteCallback);
    void Show(const std::vector<Ref<ObjectPlacedInLevel>>& selectedSceneObjects,
              const Callback<>& onConfirmDeleteCallback);
    void Show(const AnimatedTracks& selectedTracks, const Callback<>& onConfirmDeleteCallback);
    void Show(const std::vector<LevelFileEntry>& levelFileEntries, const Callback<>& onConfirmDeleteCallback);
    void Hide() override;

    void OnYesDeleteClicked();
    void OnCancelDeletionClicked() { Hide(); }

private:
    Callback<> _onConfirmation;
};

} // namespace tarnwick
