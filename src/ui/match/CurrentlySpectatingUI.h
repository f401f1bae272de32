#pragma once
#include "engine/describe/TypeOf.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
struct SpectateTransitionInfo;

/// Shows which player the spectator is watching.
class CurrentlySpectatingUI : public GamePanel
{
public:
    Ref<Label> CurrentPlayerText, CurrentModeText;

    static void Describe(TypeOf<CurrentlySpectatingUI>& type);

    void Show();
    void Hide() override;

private:
    void onSpectatedChanged(const SpectateTransitionInfo& change);
    void showName(const std::string& name);

    bool _hasAddedEventListeners = false;
    /// Number of the latest change. Names that arrive for earlier changes are ignored.
    int _change = 0;
};

} // namespace tarnwick
