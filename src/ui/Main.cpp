#include "ui/Main.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "ui/AndroidAdLib.h"
#include "ui/mobile/MobileAdManagerLib.h"

namespace tarnwick
{

void Main::Describe(TypeOf<Main>& type)
{
    type.Field("Btn", &Main::Btn);
    type.Field("LUI", &Main::LUI);
    type.Field("BlackUI", &Main::BlackUI);
    type.Field("AdLib", &Main::AdLib);
    type.Method("LoadData", &Main::LoadData);
}

void Main::OnCreated()
{
    World& world = App::Current().World;
    if (!AdLib || world.First<AndroidAdLib>(Look::Everywhere))
        return;
    Object& bridge = world.Instantiate(*AdLib);
    bridge.Name = "AndroidCustomAPI";
    bridge.SurviveLoads();
}

void Main::OnStarted()
{
    Btn->Select(); // so that keys and controllers can press it, too
    _textOf.Load();
    LUI->FindBelow<Label>(Look::Everywhere)->Text = _textOf("Loading");
}

void Main::OnFrame()
{
    Input& input = App::Current().Get<Input>();
    const InputPlayer& player = input.Player();
    const bool hasController = input.IsControllerActive() || (!player.LastActive() && !player.Joysticks().empty());
    Btn->FindBelow<Label>()->Text = _textOf(hasController                                 ? "Press a button to start"
                                            : input.HasTouchScreen || input.MouseIsFinger ? "Touch to start"
                                                                                          : "Click to start");
    if (input.WentDown(Key::S)) // the next scene opens what the player wants to see there
    {
        SplashScreenFlowManager::WantsSaveDataManagement() = true;
        LoadData();
    }
}

void Main::LoadData()
{
    if (!Btn->Interactable)
        return;
    Btn->Interactable = false;
    LUI->SetActive(true);
    Start(loadMap());
}

Routine Main::loadMap()
{
    constexpr float nearlyAll = 0.89f; // a load that has finished but is held back reports no more than this
    World& world = App::Current().World;
    std::shared_ptr<SceneLoad> load = world.LoadSceneInBackground(world.SceneNames().at(1));
    load->MayActivate = false;
    while (load->Progress() < nearlyAll)
        co_await Seconds(0.1);
    co_await Seconds(0.5);
    LUI->SetActive(false);
    BlackUI->SetActive(true);

    co_await Seconds(1);
    while (!MobileAdManagerLib::Instance()->CanInit())
        co_await Seconds(1);
    TheLog().Message("Resources are ready");
    load->MayActivate = true;
}

} // namespace tarnwick
