#include "ui/online/custom/BattleRoyaleCustomGameSettingsPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/navigation/GamePadItemScrollSelect.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/session/Session.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/MatchLeader.h"
#include "ui/online/custom/BattleRoyaleWorkshopLevelDisplay.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void BattleRoyaleCustomGameSettingsPanel::Describe(TypeOf<BattleRoyaleCustomGameSettingsPanel>& type)
{
    using T = BattleRoyaleCustomGameSettingsPanel;
    type.Base<GamePanel>();
    type.Field("WorkshopItemDisplayTemplate", &T::WorkshopItemDisplayTemplate);
    type.Field("WorkshopItemContainer", &T::WorkshopItemContainer);
    type.Field("WaitBetweenImageLoads", &T::WaitBetweenImageLoads);
    type.Field("StartGameButton", &T::StartGameButton);
    type.Field("ConnectingGraphic", &T::ConnectingGraphic);
    type.Field("UseStandardLevelsToggle", &T::UseStandardLevelsToggle);
    type.Field("inviteCode", &T::inviteCode);
    type.Method("OnStartGameClicked", &T::OnStartGameClicked);
}

void BattleRoyaleCustomGameSettingsPanel::OnOpened()
{
    if (inviteCode)
        inviteCode->SetActive(true);
}

void BattleRoyaleCustomGameSettingsPanel::Show()
{
    Self().SetActive(true);
    StartGameButton->SetActive(false);
    ConnectingGraphic->SetActive(true);
    rebuildRows();
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::BattleRoyaleWorkshopItemsRefreshed, this,
                                                         &BattleRoyaleCustomGameSettingsPanel::rebuildRows);
}

void BattleRoyaleCustomGameSettingsPanel::Hide()
{
    if (inviteCode)
        inviteCode->SetActive(false);
    GamePanel::Hide();
}

void BattleRoyaleCustomGameSettingsPanel::rebuildRows()
{
    constexpr float gap = 5;
    Object& container = WorkshopItemContainer->Self();
    container.DestroyChildren();
    _displays.clear();
    ScrollView& list = *container.Ancestor(2)->Find<ScrollView>();
    for (const auto& level : WorkshopLevelManager::Instance()->GetAllWorkShopBattleRoyaleLevels())
    {
        BattleRoyaleWorkshopLevelDisplay& row =
            App::Current().World.Instantiate(*WorkshopItemDisplayTemplate, Placement(container));
        for (Object* control : {&row.SelectedToggle->Self(), &row.InfoButton->Self()})
            control->Add<GamePadItemScrollSelect>().Prepare(list, &row.Self());
        row.Self().SetLocalScale({1, 1, 1});
        row.Populate(level, WaitBetweenImageLoads * static_cast<float>(_displays.size()));
        _displays.emplace_back(row);
    }
    if (_displays.empty())
        return;
    const float height = WorkshopItemDisplayTemplate->Find<Rectangle>()->Height() + gap;
    WorkshopItemContainer->SetHeight(height * static_cast<float>(_displays.size()));
}

void BattleRoyaleCustomGameSettingsPanel::OnFrame()
{
    if (MatchLeader::Instance())
        return Hide(); // the host has returned to a match whose level has been chosen
    const Session& session = TheSession();
    if (!session.IsClient() || !session.IsConnected() || StartGameButton->IsActiveSelf())
        return;
    StartGameButton->SetActive(true);
    ConnectingGraphic->SetActive(false);
    InputManager::Instance()->SetControllerSelectTarget(StartGameButton);
}

void BattleRoyaleCustomGameSettingsPanel::OnStartGameClicked()
{
    Hide();
    LevelList chosen;
    for (const BattleRoyaleWorkshopLevelDisplay* row : _displays)
        if (row && row->IsSelected())
            chosen.push_back(row->GetLevelDescription());
    BattleRoyaleCustomGameManager::Instance()->StartPrivateGame(chosen, UseStandardLevelsToggle->IsOn());
}

} // namespace tarnwick
