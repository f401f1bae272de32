#pragma once
#include "level/timeline/AnimatedPropertyTrack.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
struct LevelFileEntry;

/// Asks for confirmation before the editor deletes something, and names what would be deleted. Each list has at least
/// one element. Only the named things may be deleted: if the caller's list can change in the meantime, the callback
/// must have its own copy.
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
