#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "engine/input/Window.h"
#include "engine/render/Screen.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "flow/LevelManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/settings/SettingsMenuTabButton.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// Changes all settings with a controller, in the flavour that has most of them.
struct EverySetting : testing::Test
{
    void SetUp() override
    {
        if (!HasVirtualScreen())
            GTEST_SKIP() << "cannot start a virtual screen";
        // A window without a renderer, since drawing would take most of the time.
        Game.emplace(Hand::Pad);
        Game->Add<Window>("Settings", 640, 360);
        GameVersionManager::SetFlavour(*Game, BuildFlavour::Itch);
        openAnew();
    }

    void TearDown() override
    {
        EXPECT_EQ(Game ? Game->Errors : std::vector<std::string>(), std::vector<std::string>());
    }

    static SettingsMenu& menu() { return *GameUIRoot::Instance()->SettingsMenu; }
    void openAnew()
    {
        const Window& window = Game->Get<Window>();
        Game->Kept<Screen>() = {window.Width(), window.Height()};
        Game->World.LoadScene("Gameplay");
        Game->Frames(3);
        Game->RunUntil([] { return !LevelManager::Instance()->IsSpawningCurrentLevel(); });
        Game->Push(PadElement::Guide);
        ASSERT_TRUE(Game->Choose("Front/Settings"));
    }

    /// Returns the controls on a page that can have the focus, from top to bottom, without the rows of drop-down lists.
    static std::vector<Ref<Selectable>> controlsOf(const SettingsMenuTabButton& tab)
    {
        std::vector<Ref<Selectable>> controls;
        tab.ContentToShow->Walk(
            [&](Object& object)
            {
                Selectable* control = object.Find<Selectable>();
                if (control && control->IsInteractable() && control->Navigation != NavigationMode::None)
                    controls.emplace_back(control);
                return object.IsActive() && !control;
            });
        return controls;
    }
    /// Returns the control's value. Null for a button.
    static std::optional<float> shownBy(const Selectable& control)
    {
        if (const auto* toggle = dynamic_cast<const Toggle*>(&control))
            return toggle->IsOn() ? 1.0f : 0.0f;
        if (const auto* slider = dynamic_cast<const Slider*>(&control))
            return slider->Value();
        if (const auto* dropdown = dynamic_cast<const Dropdown*>(&control))
            return static_cast<float>(dropdown->Value());
        return std::nullopt;
    }
    /// Changes the control that has the focus.
    void change(const Selectable& control)
    {
        if (const auto* slider = dynamic_cast<const Slider*>(&control))
            return Game->Push(slider->Portion() > 0.5f ? PadElement::Left : PadElement::Right);
        Game->Push(PadElement::South);
        if (const auto* dropdown = dynamic_cast<const Dropdown*>(&control))
        {
            Game->Push(dropdown->Value() > 0 ? PadElement::Up : PadElement::Down);
            Game->Push(PadElement::South);
        }
    }
    /// Returns everything that settings can change: the saved record, and the state of the window, which stores its
    /// own.
    std::string settings()
    {
        const Window& window = Game->Get<Window>();
        return Files::ReadText(Game->Settings.Saves + "/SettingsData.json") + std::to_string(window.Width()) +
               (window.FullScreen() ? " full" : "");
    }

    std::optional<MenusApp> Game;
};
} // namespace

TEST_F(EverySetting, IsReachedChangedKeptAndShownAgain)
{
    std::map<std::string, std::optional<float>> chosen;
    for (const Ref<SettingsMenuTabButton>& tab : menu().TabButtons)
    {
        ASSERT_TRUE(Game->SteerTo(*tab->Find<Selectable>())) << tab->Self().Path();
        Game->Push(PadElement::South);
        const std::vector<Ref<Selectable>> controls = controlsOf(*tab);
        EXPECT_FALSE(controls.empty()) << tab->Self().Path();
        for (const Ref<Selectable>& control : controls)
        {
            const std::string path = control->Self().Path();
            EXPECT_TRUE(Game->SteerTo(*control)) << path << " is out of a controller's reach";
            if (!control->IsSelected() || !shownBy(*control))
                continue;
            const std::string before = settings();
            change(*control);
            EXPECT_TRUE(settings() != before) << path << " changes nothing";
            chosen[path] = shownBy(*control);
        }
    }
    EXPECT_GT(chosen.size(), 20u);

    openAnew();
    for (const Ref<SettingsMenuTabButton>& tab : menu().TabButtons)
    {
        menu().ShowContentsForTab(*tab);
        for (const Ref<Selectable>& control : controlsOf(*tab))
            EXPECT_EQ(shownBy(*control), chosen[control->Self().Path()]) << control->Self().Path();
    }
}

} // namespace tarnwick
