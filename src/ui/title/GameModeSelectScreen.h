#pragma once

#include "ui/title/GameModeCardButton.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A row of cards, one for each game mode. The previous focus is restored, both here and on the title screen.
class GameModeSelectScreen : public GamePanel
{
public:
    std::vector<GameModeCardData> GameModeData;
    Ref<GameModeCardButton> ButtonTemplate;
    Ref<Object> MainScreenBox, ButtonContainer;
    /// Darkens the title screen behind the cards.
    Ref<Object> Shade;

    static void Describe(TypeOf<GameModeSelectScreen>& type);

    /// Also recreates the cards.
    void Show();
    void Hide() override;
    bool StepBack(const BackPress&) override;
    /// Hidden while a screen that was opened from a card is showing.
    void SetMainScreenVisible(bool visible);
    void SelectDefaultOrLastButton();

private:
    Ref<Object> _previouslySelectedTitleScreenItem;
    Ref<GameModeCardButton> _previouslySelectedMenuItem;
    std::vector<Ref<GameModeCardButton>> _buttons;
};

} // namespace tarnwick
