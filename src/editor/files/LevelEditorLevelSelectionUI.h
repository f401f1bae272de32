#pragma once
#include "editor/files/LevelFileTree.h"

namespace tarnwick
{

/// Lets another panel ask the player to choose a level.
class LevelEditorLevelSelectionUI final : public LevelFileTree
{
public:
    static void Describe(TypeOf<LevelEditorLevelSelectionUI>& type) { type.Base<LevelFileTree>(); }

    /// The callback is called at most once: players can close the panel without choosing.
    void Show(const Callback<const LevelFileEntry&>& OnItemSelected);
    void Hide() override;
    void Populate();

private:
    void choose(const LevelFileEntry& level);

    Callback<const LevelFileEntry&> _onItemSelected;
};

} // namespace tarnwick
