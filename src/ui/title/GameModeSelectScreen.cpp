#include "ui/title/GameModeSelectScreen.h"

#include "core/foundation/GameVersionManager.h"
#include "core/input/InputManager.h"
#include "engine/ui/Interface.h"
#include "engine/world/App.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void GameModeSelectScreen::Describe(TypeOf<GameModeSelectScreen>& type)
{
    using T = GameModeSelectScreen;
    type.Field("GameModeData", &T::GameModeData);
    type.Field("ButtonTemplate", &T::ButtonTemplate);
    type.Field("MainScreenBox", &T::MainScreenBox);
    type.Field("Shade", &T::Shade);
    type.Field("ButtonContainer", &T::ButtonContainer);
}

void GameModeSelectScreen::Show()
{
    Self().SetActive(true);
    MainScreenBox->SetActive(true);
    Shade->SetActive(true);
    _buttons.clear();
    for (Object* old : std::vector(ButtonContainer->Children().begin(), ButtonContainer->Children().end()))
        old->DestroyNow();
    for (const GameModeCardData& mode : GameModeData)
    {
        if (mode.DisableOnConsoles && GameVersionManager::IsConsoleBuild())
            continue;
        GameModeCardButton& card = App::Current().World.Instantiate(*ButtonTemplate, Placement(*ButtonContainer));
        card.Initialize(mode);
        _buttons.emplace_back(card);
    }
    SelectDefaultOrLastButton();
    App::Current().Get<Interface>().IgnoreDoublePressOnPage(); // a card has appeared where the player has just pressed
}

void GameModeSelectScreen::SelectDefaultOrLastButton()
{
    if (const InputManager* input = InputManager::Instance(); input && !_previouslySelectedTitleScreenItem)
        _previouslySelectedTitleScreenItem = input->GetControllerSelectTarget();
    if (_buttons.empty())
        return;
    const Ref<GameModeCardButton> last = std::exchange(_previouslySelectedMenuItem, nullptr);
    FocusOn(last && last->IsActiveAndEnabled() ? *last : *_buttons.front());
}

void GameModeSelectScreen::Hide()
{
    Self().SetActive(false);
    _buttons.clear();
    _previouslySelectedMenuItem = nullptr;
    if (const Ref<Object> before = std::exchange(_previouslySelectedTitleScreenItem, nullptr);
        before && before->IsActive())
        FocusOn(before);
}

bool GameModeSelectScreen::StepBack(const BackPress&)
{
    GameUIRoot::Instance()->TitleScreenUI->OnCloseModeSelectButtonClicked();
    return true;
}

void GameModeSelectScreen::SetMainScreenVisible(bool visible)
{
    MainScreenBox->SetActive(visible);
    Shade->SetActive(visible);
    for (const Ref<GameModeCardButton>& card : _buttons)
    {
        if (card->WasClicked())
            _previouslySelectedMenuItem = card;
        card->PlayIdleAnimation();
    }
    if (visible)
        SelectDefaultOrLastButton();
}

} // namespace tarnwick
