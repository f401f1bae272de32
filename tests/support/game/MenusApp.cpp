/*
 * Plays through the game's panels with one of three input devices, chosen at construction. Choose
 * finds an element by its path and presses it: finger and mouse scroll to it and tap its middle,
 * while a controller moves the focus there with SteerTo and pushes a button. Push, Strike and Tap
 * each run a few frames afterwards, so that the panels have reacted when they return. BeginRun and
 * LoseRun skip the panels and call the game directly, then wait for the outcome.
 */
#include "tests/support/game/MenusApp.h"

#include "ai/CharacterTracker.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "game/Game.h"
#include "ui/GameUIRoot.h"
#include "ui/debug/DebugManager.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/title/TitleScreenUI.h"
#include <deque>

namespace tarnwick
{

MenusApp::MenusApp(Hand hand, EngineOptions options) : TestApp(options), InHand(hand)
{
    AddGame(*this);
    // Set before the scene loads, so that its panels find the right kind of device from the start.
    Get<Input>().HasTouchScreen = hand == Hand::Finger;
    World.LoadScene("Gameplay");
    Frames(3);
    SettingsManager::Instance()->MarkTutorialOverlaySeen(); // it would interrupt every run
    RunUntil([] { return !LevelManager::Instance()->IsSpawningCurrentLevel(); });
    // The first input already comes from the chosen device.
    if (hand == Hand::Pad)
        Push(PadElement::Guide);
    else
        Tap({1100, 400});
}

EngineOptions MenusApp::ForPictures()
{
    return {.Window = std::getenv("TARNWICK_PICTURES") != nullptr, .Width = 1280, .Height = 720};
}

void MenusApp::TakePicture(const std::string& name)
{
    // Shared by all instances in the process, so pictures from several tests keep counting up and
    // do not overwrite each other. It grows only when a picture is saved.
    static int number = 0;
    const char* folder = std::getenv("TARNWICK_PICTURES");
    if (!folder)
        return;
    Frames(20);
    const std::shared_ptr<Texture> shown = Get<Renderer>().ReadPixels();
    std::vector<Colour32> pixels = shown->Pixels();
    // Makes the picture opaque; otherwise the alpha left by rendering would show up as
    // transparency in the file.
    for (Colour32& pixel : pixels)
        pixel.A = 255;
    Texture::Make(shown->Width(), shown->Height(), pixels.data())
        ->WritePng(std::filesystem::path(folder) / (std::to_string(++number) + name + ".png"));
}

GameUIRoot& MenusApp::Root() { return *GameUIRoot::Instance(); }

Object& MenusApp::Element(std::string_view path)
{
    Object* element = &Root().Self();
    for (const std::string& name : Split(path, '/'))
    {
        // A direct child takes precedence over a deeper element of the same name. A path can
        // therefore leave out levels: "Menu/Close" also finds a Close that lies several levels
        // below Menu.
        Object* child = element->ChildNamed(name);
        element = child ? child : static_cast<Object*>(element->FindNamed(name));
        if (!element)
            throw std::invalid_argument("there is no " + std::string(path));
    }
    return *element;
}

Vector2 MenusApp::MiddleOf(const Object& element)
{
    const Rect place = element.Find<Rectangle>()->OnScreen();
    return {place.X + place.Width / 2, place.Y + place.Height / 2};
}

std::vector<Selectable*> MenusApp::Reachable()
{
    std::vector<Selectable*> all = Get<Interface>().Selectables();
    // Asks only whether a control is interactable. Unlike Choose, it does not test whether another
    // element covers it or whether the focus can get there.
    std::erase_if(all, [](const Selectable* control) { return !control->IsInteractable(); });
    return all;
}

void MenusApp::Push(PadElement element)
{
    SetPad(element, 1);
    SetPad(element, 0);
    Frames(3);
}

void MenusApp::Strike(Key key)
{
    Press(key);
    Frames(3);
}

void MenusApp::Tap(Vector2 point)
{
    const bool isFinger = InHand == Hand::Finger;
    isFinger ? Touch(0, point) : (MoveMouse(point), HoldMouse());
    RunFor(0.2); // people press for longer than a frame
    isFinger ? Lift(0) : ReleaseMouse();
    Frames(4);
}

bool MenusApp::Choose(std::string_view path)
{
    const Interface& toolkit = Get<Interface>();
    RunUntil([&] { return !toolkit.IgnoresPresses() && !toolkit.IgnoresController(); }); // a panel interrupts a fight
    const Object& element = Element(path);
    const Selectable& control = *element.Find<Selectable>();
    if (!control.IsInteractable())
        return false;
    if (InHand != Hand::Pad)
    {
        // An element scrolled out of its list's view could not be hit, so the list brings it into
        // view before the middle is computed.
        if (ScrollView* list = element.FindAbove<ScrollView>())
            list->Show(*element.Find<Rectangle>());
        const auto hits = Get<Interface>().At(MiddleOf(element));
        // The topmost element at that point has to belong to the control. If a panel covers it, a
        // tap would reach the panel, so the control counts as out of reach.
        if (hits.empty() || !hits.front().Element->IsBelow(element))
            return false;
        Tap(MiddleOf(element));
        return true;
    }
    if (!SteerTo(control))
        return false;
    Push(PadElement::South);
    Frames(2);
    return true;
}

/// Finds the shortest way again after each step, because lists scroll.
bool MenusApp::SteerTo(const Selectable& goal)
{
    constexpr std::pair<Direction, PadElement> ways[] = {{Direction::Up, PadElement::Up},
                                                         {Direction::Down, PadElement::Down},
                                                         {Direction::Left, PadElement::Left},
                                                         {Direction::Right, PadElement::Right}};
    // The limit of 40 pushes ends the search if the focus never arrives, for example because it
    // moves in a circle.
    for (int step = 0; step < 40 && !goal.IsSelected(); ++step)
    {
        const Object* selected = Get<Interface>().Selected();
        if (!selected)
            return false;
        const Selectable* start = selected->Find<Selectable>();
        // Maps each control found so far to the push that begins the way to it. The entry for the
        // start only marks it as visited.
        std::map<const Selectable*, PadElement> firstPush{{start, PadElement::Guide}};
        // A breadth-first search, so the first way found to a control is a shortest one. If Down
        // leads from the start to A, and Right from A to B, then B inherits Down from A. After
        // that push the next round starts at A and finds Right.
        for (std::deque<const Selectable*> open{start}; !open.empty(); open.pop_front())
            for (auto [direction, element] : ways)
                if (const Selectable* next = open.front()->FindTowards(direction))
                    if (firstPush.emplace(next, open.front() == start ? element : firstPush[open.front()]).second)
                        open.push_back(next);
        // No chain of pushes leads to the goal from here. The focus stays where the earlier steps
        // have left it.
        if (!firstPush.contains(&goal))
            return false;
        Push(firstPush[&goal]);
    }
    return goal.IsSelected();
}

void MenusApp::Pause()
{
    if (InHand == Hand::Finger)
        Tap(MiddleOf(*World.FindNamed("MobileControls/Pause")));
    else if (InHand == Hand::Mouse)
        Strike(Key::Escape);
    else
        Push(PadElement::Start);
}

void MenusApp::BeginRun()
{
    // A run that has already left the title screen is not started again, only waited for.
    if (Root().TitleScreenUI->IsOpen())
        Root().TitleScreenUI->OnPlayEndlessButtonClicked();
    if (!RunUntil([]
                  { return CharacterTracker::Instance()->HasPlayer() && MobileCtrLib::Instance()->CtrUI->IsEnabled(); },
                  30))
        throw std::runtime_error("the run does not start");
    Frames(2);
}

void MenusApp::LoseRun()
{
    DebugManager::Instance()->KillPlayer();
    if (!RunUntil([] { return Root().EndlessResultScreen->IsOpen(); }))
        throw std::runtime_error("the run does not end");
    RunFor(4.2);
}

} // namespace tarnwick
