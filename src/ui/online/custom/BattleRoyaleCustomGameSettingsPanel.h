#pragma once

#include "engine/describe/TypeOf.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BattleRoyaleWorkshopLevelDisplay;
class Rectangle;
class Toggle;

/// Lets the host of a private game of last bot standing choose its levels, from the game's own and from those of other
/// players.
class BattleRoyaleCustomGameSettingsPanel : public GamePanel
{
public:
    Ref<BattleRoyaleWorkshopLevelDisplay> WorkshopItemDisplayTemplate;
    /// The content of a list.
    Ref<Rectangle> WorkshopItemContainer;
    /// Delay in seconds between loading one level picture and the next.
    float WaitBetweenImageLoads = 0.2f;
    Ref<Object> StartGameButton, ConnectingGraphic;
    Ref<Toggle> UseStandardLevelsToggle;
    /// Optional.
    Ref<Object> inviteCode;

    static void Describe(TypeOf<BattleRoyaleCustomGameSettingsPanel>& type);

    void Show();
    void Hide() override;
    void OnStartGameClicked();

    void OnOpened() override;
    void OnFrame() override;

private:
    void rebuildRows();

    std::vector<Ref<BattleRoyaleWorkshopLevelDisplay>> _displays;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
