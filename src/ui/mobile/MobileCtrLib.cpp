#include "ui/mobile/MobileCtrLib.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileAdManagerLib.h"
#include "ui/mobile/RewardPrompt.h"

namespace tarnwick
{

void MobileCtrLib::Describe(TypeOf<MobileCtrLib>& type)
{
    type.Field("CtrUI", &MobileCtrLib::CtrUI);
    type.Field("Stick", &MobileCtrLib::Stick);
    type.Field("TsBtn", &MobileCtrLib::TsBtn);
    type.Field("EBtn", &MobileCtrLib::EBtn);
    type.Field("SettingsUI", &MobileCtrLib::SettingsUI);
    type.Field("IsCN", &MobileCtrLib::IsCN);
    type.Method("OnAttack", &MobileCtrLib::OnAttack);
    type.Method("OnTAttack", &MobileCtrLib::OnTAttack);
    type.Method("OnFAttack", &MobileCtrLib::OnFAttack);
    type.Method("OnQuickMove", &MobileCtrLib::OnQuickMove);
    type.Method("OnEmote", &MobileCtrLib::OnEmote);
    type.Method("OnJump", &MobileCtrLib::OnJump);
    type.Method("OnChangeWp", &MobileCtrLib::OnChangeWp);
    type.Method("OnNextAbility", &MobileCtrLib::OnNextAbility);
    type.Method("OnUseE", &MobileCtrLib::OnUseE);
    type.Method("OnTs", &MobileCtrLib::OnTs);
    type.Method("OnPlayerList", &MobileCtrLib::OnPlayerList);
    type.Method("OnPauseClick", &MobileCtrLib::OnPauseClick);
    type.Method("OnShowSetting", &MobileCtrLib::OnShowSetting);
    type.Method("GoMain", &MobileCtrLib::GoMain);
    type.Method("OnEndGame", &MobileCtrLib::OnEndGame);
}

void MobileCtrLib::OnStarted()
{
    if (!CtrUI)
        CtrUI = Find<Canvas>();
}

void MobileCtrLib::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    const bool isShown = (input.HasTouchScreen || input.MouseIsFinger) && !input.IsControllerActive();
    if (CanvasGroup* group = std::exchange(_isShown, isShown) != isShown ? Find<CanvasGroup>() : nullptr)
        group->FadeTo(isShown ? 1.0f : 0.0f, 0.25f);
}

bool MobileCtrLib::AreButtonsShown() const { return _isShown && CtrUI && CtrUI->IsEnabled(); }

int MobileCtrLib::StateOf(std::string_view action) const
{
    return action == "Attack" || action == "Ship Fire Laser" ? isAttack
           : action == "Second Attack"                       ? IsTAttack
           : action == "Ability"                             ? IsFAttack
           : action == "Sprint"                              ? isQuickMove
           : action == "Emote"                               ? isEmote
                                                             : ButtonState();
}

Vector2 MobileCtrLib::Pushed() const { return Stick ? Vector2(Stick->Horizontal(), Stick->Vertical()) : Vector2(); }

float MobileCtrLib::Pushed(std::string_view action) const
{
    return action == "Move Sideways" ? Pushed().X : action == "Move Forward" ? Pushed().Y : 0;
}

void MobileCtrLib::ShowEBtn(bool s)
{
    _thingsToUse = std::max(0, _thingsToUse + (s ? 1 : -1));
    if (EBtn)
        EBtn->SetActive(IsAnythingToUse());
}

void MobileCtrLib::ShowTsBtn()
{
    App::Current().Preferences.Set("ShowTsBtn", 1);
    App::Current().FlushSavesSoon();
    if (TsBtn)
        TsBtn->SetActive(true);
}

void MobileCtrLib::OnPauseClick()
{
    isPause = !isPause;
    if (MobileAdManagerLib* ads = MobileAdManagerLib::Instance(); ads && isPause)
        ads->ShowAnyReadyAd();
}

void MobileCtrLib::OnShowSetting()
{
    if (SettingsUI)
        SettingsUI->SetActive(true);
}

void MobileCtrLib::ShowAdInfo(int num) { GameUIRoot::Instance()->RewardPrompt->Show(num); }

void MobileCtrLib::WatchAdInfo() { GameUIRoot::Instance()->RewardPrompt->Watch(); }

void MobileCtrLib::CloseAdInfo() { GameUIRoot::Instance()->RewardPrompt->Hide(); }

void MobileCtrLib::ShowMyMsg(const std::string& m, int a)
{
    GameUIRoot::Instance()->RewardPrompt->ShowMessage(m, a == 1);
}

void MobileCtrLib::GoMain() { Start(startOver()); }

Routine MobileCtrLib::startOver()
{
    if (TheSession().IsRunning())
        TheSession().Leave();
    while (TheSession().IsRunning())
        co_await NextFrame();
    Time().Scale = 1; // nothing in the loader would end a pause
    App::Current().World.LoadScene(0);
}

void MobileCtrLib::OnEndGame() { App::Current().Quit(); }

std::vector<int>& MobileCtrLib::GetValuesFromTouches(const std::vector<Touch>& touches)
{
    std::vector<int>& fingers = Instance()->m_Touches;
    fingers.clear();
    for (const Touch& touch : touches)
        fingers.push_back(touch.Finger);
    return fingers;
}

int MobileCtrLib::GetUsableTouch()
{
    std::vector<Touch> lying = App::Current().Get<Input>().Touches();
    std::erase_if(lying, [](const Touch& touch) { return touch.Phase >= TouchPhase::Ended; });
    std::vector<int>& usable = GetValuesFromTouches(lying);
    auto isIn = [](const std::vector<int>& fingers, int finger)
    { return std::find(fingers.begin(), fingers.end(), finger) != fingers.end(); };
    // A control that disappears under a finger does not report that the finger is free again.
    std::erase_if(ActiveIgnoreTouches, [&](int finger) { return !isIn(usable, finger); });
    std::erase_if(usable, [&](int finger) { return isIn(ActiveIgnoreTouches, finger); });
    if (!isIn(usable, m_Touch))
        m_Touch = usable.empty() ? -1 : usable.front();
    return m_Touch;
}

} // namespace tarnwick
