#include "ai/CharacterTracker.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/debug/DebugManager.h"
#include "ui/title/TitleScreenUI.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// Presses random controls with random input devices.
class Monkey
{
public:
    MenusApp Game;
    std::set<std::string> Seen;

    explicit Monkey(uint64_t seed) : _dice(seed) {}

    void Act()
    {
        static constexpr Key keys[] = {Key::Escape, Key::Back, Key::P,    Key::Return, Key::Space,
                                       Key::Up,     Key::Down, Key::Left, Key::Right,  Key::E};
        Input& input = Game.Get<Input>();
        const int kind = pick(100);
        if (kind < 25)
            Game.Click(somewhere(), pick(10) == 0);
        else if (kind < 50)
        {
            const int finger = pick(2);
            Game.Touch(finger, somewhere());
            if (pick(5) > 0)
                Game.Lift(finger);
        }
        else if (kind < 68)
            Game.Press(keys[pick(std::size(keys))]);
        else if (kind < 97)
        {
            static constexpr PadElement buttons[] = {
                PadElement::South, PadElement::South, PadElement::East, PadElement::Start, PadElement::Up,
                PadElement::Down,  PadElement::Down,  PadElement::Left, PadElement::Right, PadElement::North};
            const PadElement button = buttons[pick(std::size(buttons))];
            Game.SetPad(button, 1);
            Game.SetPad(button, 0);
        }
        else if (kind < 99)
            input.TurnWheel(pick(2) ? 1.0f : -1.0f);
        else if (Controller* pad = input.FindController(ControllerKind::Joystick, 0); pad && pick(3) == 0)
            input.Disconnect(*pad);
        else if (pick(2) == 0)
            DebugManager::Instance()->KillPlayer();
        Game.Frames(1 + pick(2));
        for (const Object* panel : Game.Root().Self().Children())
            if (panel->IsActive())
                Seen.insert(panel->Name);
    }

    /// Edits objects as an author does, in random order.
    void Build()
    {
        static constexpr const char* things[] = {"Blocks/Block", "EnemySpawns/Swords/Swordsman1",
                                                 "Cutscenes/SoundPlayer", "Cutscenes/PlayerAnimator",
                                                 "Triggers/AITriggerArea"};
        LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
        const auto placed = placement.GetAllObjectsInLevel();
        const LevelEditorUI& panels = *LevelEditorUI::Instance();
        const int kind = pick(20);
        if (panels.IsAnyDialogueOpen())
            Game.Press(pick(3) > 0 ? Key::Return : Key::Escape);
        else if (kind < 6 || placed.empty())
            placement.CreateObjectFromTemplatePath("LevelObjects/" + std::string(things[pick(std::size(things))]));
        else if (kind < 12)
        {
            if (pick(3) > 0)
                placement.DeselectEverything();
            placement.Select(*placed[static_cast<size_t>(pick(placed.size()))]);
        }
        else if (kind < 16)
            Game.Press(Key::Delete);
        else if (kind < 18)
            panels.AnimationPanel->OnToggleButtonClicked();
        else if (kind < 19)
            panels.AnimationPanel->CreateNewAnimation();
        else
            LevelEditorDataManager::Instance()->CreateAndLoadNewLevel();
        Game.Frames(1 + pick(4));
    }

    /// Returns true if a player with this input device alone, who uses only what is visible, can get back to the title
    /// screen's buttons or into the fight.
    bool FindsTheWayBack(Hand hand)
    {
        Game.InHand = hand;
        Game.Get<Input>().Interrupt();
        Game.Lift(0), Game.Lift(1);
        Game.Frames(5);
        for (int step = 0; step < 40; ++step)
        {
            if (Game.Root().LevelEditorUI->Self().IsActive())
                Game.InHand = hand = Hand::Mouse; // the editor supports only the mouse
            if (hand == Hand::Pad)
                Game.Push(PadElement::Guide);
            const std::vector<Selectable*> controls = Game.Reachable();
            if (Game.Element("Front/Play").Find<Selectable>()->IsInteractable())
                return hand != Hand::Pad || Game.Get<Interface>().Selected();
            if (!InputManager::Instance()->IsCursorEnabled() && CharacterTracker::Instance()->IsAnyPlayerAlive())
                return Game.Time.Scale > 0;
            const auto way = std::ranges::find_if(controls,
                                                  [&](const Selectable* control)
                                                  {
                                                      static const std::set<std::string> names = {
                                                          "Back", "Return",  "Ok",    "Disable", "Next",
                                                          "Exit", "Discard", "Close", "Restart"};
                                                      return controls.size() == 1 || names.contains(control->Name());
                                                  });
            const bool isListOpen = Game.Root().Self().FindNamed("Dropdown List");
            if (isListOpen)
                hand == Hand::Pad ? Game.Push(PadElement::East) : Game.Tap({5, 5});
            else if (controls.empty()) // for example during the credits
                hand == Hand::Pad ? Game.Push(PadElement::East) : Game.RunFor(5);
            if (isListOpen || way == controls.end() ||
                !Game.Choose((*way)->Self().Path().substr(Game.Root().Name().size() + 1)))
                Game.RunFor(0.5);
        }
        return false;
    }

private:
    int pick(size_t count) { return _dice.Int(0, static_cast<int>(count)); }

    /// Returns a random point, mostly on a control, since others would rarely hit one.
    Vector2 somewhere()
    {
        const std::vector<Selectable*>& controls = Game.Get<Interface>().Selectables();
        if (!controls.empty() && pick(5) > 0)
            return Game.MiddleOf(controls[static_cast<size_t>(pick(controls.size()))]->Self());
        const auto x = static_cast<float>(pick(1280));
        return {x, static_cast<float>(pick(720))};
    }

    Random _dice;
};
} // namespace

TEST(RandomPresses, RaiseNoErrorAndLeaveAWayBack)
{
    const bool isLong = std::getenv("TARNWICK_LONG") != nullptr;
    constexpr int pressesARound = 200;
    const int rounds = isLong ? 100'000 / pressesARound : 3;
    Monkey monkey(1);
    for (int round = 0; round < rounds; ++round)
    {
        for (int press = 0; press < pressesARound; ++press)
            monkey.Act();
        ASSERT_EQ(monkey.Game.Errors, std::vector<std::string>()) << "in round " << round;
        ASSERT_TRUE(monkey.FindsTheWayBack(static_cast<Hand>(round % 3))) << "in round " << round;
    }
    if (isLong)
        for (const char* panel :
             {"TitleScreenUI", "SettingsMenu", "ControlMapperUI", "MessageMenu", "EscMenu", "EndlessResultScreen"})
        {
            EXPECT_TRUE(monkey.Seen.contains(panel)) << panel;
        }
}

TEST(RandomPresses, BuildAndDeleteInTheEditor)
{
    Monkey monkey(2);
    GameFlowManager::Instance()->StartLevelEditorMode();
    monkey.Game.Frames(5);
    for (int press = 0; press < 400; ++press)
    {
        monkey.Build();
        ASSERT_EQ(monkey.Game.Errors, std::vector<std::string>()) << "after " << press;
    }
}

} // namespace tarnwick
