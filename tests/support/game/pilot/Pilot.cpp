#include "tests/support/game/pilot/Pilot.h"
#include "ai/CharacterTracker.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Text.h"
#include "engine/base/ThreadTime.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/BattleCruiserController.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotStray.h"
#include "tests/support/game/pilot/PilotThumbs.h"
#include "ui/menus/TutorialOverlay.h"
#include <thread>

namespace tarnwick
{

namespace
{
constexpr int mostSecondsWithoutProgress = 180, secondsBetweenLooks = 3;
constexpr double secondsBetweenPictures = 3;
/// Warnings about what this machine lacks. They are not the game's fault.
constexpr std::string_view harmlessWarnings[] = {"The game runs without", "Drawing: "};
/// Lines without speech are only logged as messages, and the game continues without a word.
constexpr std::string_view telltaleMessages[] = {"There is no speech sequence ", "There is no recording of "};

bool calls(const Button& button, const std::string& method)
{
    return std::ranges::any_of(button.OnClick, [&](const BoundCall& call)
                               { return call.Method == method || call.Method.ends_with("." + method); });
}

std::string builtLevel()
{
    const LevelManager* levels = LevelManager::Instance();
    return levels ? levels->GetLastSpawnedLevelID() : std::string();
}
} // namespace

Pilot::Pilot(TestApp& game, PilotOrders orders)
    : Game(game), Orders(std::move(orders)), Whim(~Orders.Seed),
      Stray(Orders.Strays ? std::make_unique<PilotStray>(*this) : nullptr)
{
    Game.Chance.Seed(Orders.Seed);
    _subscription = Game.Log.Subscribe([this](const LogEntry& entry) { hear(entry); });
    if (!Orders.Pictures.empty())
        std::filesystem::create_directories(Orders.Pictures);
}

Pilot::~Pilot() { Game.Log.Unsubscribe(_subscription); }

void Pilot::Fly(void (*mode)(Pilot&))
{
    try
    {
        mode(*this);
    }
    catch (const Landed&)
    {
    }
    catch (const std::exception& reason)
    {
        if (Errors.empty())
            Errors.push_back(reason.what());
    }
}

std::string Pilot::PlaceOf(const Vector3& at)
{
    return Format("({0}, {1}, {2})", RoundToInt(at.X), RoundToInt(at.Y), RoundToInt(at.Z));
}

std::string Pilot::Summary() const
{
    return Format("{0} levels won, {1} deaths, {2} errors", LevelsWon, Deaths, static_cast<int>(Errors.size()));
}

// --- Watching ---

// The game only logs a warning when something is missing, and keeps running.
void Pilot::hear(const LogEntry& entry)
{
    const auto startsWith = [&](std::string_view start) { return entry.Text.starts_with(start); };
    if (entry.Kind == LogKind::Message ? std::ranges::any_of(telltaleMessages, startsWith)
                                       : std::ranges::none_of(harmlessWarnings, startsWith))
        Errors.push_back(entry.Text + (entry.Trace.empty() ? "" : "\n  in " + entry.Trace));
    if (Orders.InRealTime && Orders.Tell && entry.Text.find("Shutdown") != std::string::npos) // why a match has ended
        Orders.Tell(entry.Text);
}

void Pilot::watchRobots()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    if (!everybody)
        return;
    const int enemies = everybody->GetNumEnemyCharactersAlive();
    if (enemies < std::exchange(_enemies, enemies))
        MovedOn();
    if (_body && !_body->IsAlive())
    {
        // A repair burns the old body. That is not a defeat.
        if (_body->Position().Y > -20 || GameFlowManager::Instance()->HasRoundStarted())
        {
            ++Deaths;
            if (const Character* killer = _body->GetKiller(); Orders.Tell)
                Orders.Tell("Killed by " +
                            (killer ? killer->CharacterName : EnumName(_body->GetKilledByDamageSourceType())));
        }
        MovedOn();
    }
    Character* player = everybody->GetPlayer();
    _body = player && player->IsAlive() ? player : nullptr;
    if (_body && Orders.Unhurt)
        _body->MakeImmuneToDamage();
}

void Pilot::readLabels()
{
    for (const Label* label : Game.World.All<Label>())
        if (label->Text.find("[nl: ") != std::string::npos)
            Errors.push_back("A text is missing: " + label->Text + " on " + label->Self().Path());
}

void Pilot::takePicture()
{
    const auto hundredths = static_cast<int64_t>(Game.Time.UnscaledNow * 100);
    std::string seconds = ToText(hundredths / 100 + 100000).substr(1);
    if (Orders.FramesBetweenPictures > 0) // perhaps several pictures per second
        seconds += "-" + ToText(hundredths % 100 + 100).substr(1);
    const std::shared_ptr<Texture> screen = Game.Get<Renderer>().ReadPixels();
    // Panels leave transparent holes in the picture, which a screen does not show.
    std::vector<Colour32> pixels = screen->Pixels();
    for (Colour32& pixel : pixels)
        pixel.A = 255;
    screen->SetPixels(screen->Width(), screen->Height(), pixels.data());
    pixels = {}; // otherwise they would count as the game's memory
    screen->WritePng(Orders.Pictures + "/" + seconds + ".png");
}

void Pilot::measure(double seconds)
{
    if (seconds <= _longest)
        return;
    _longest = seconds;
    _longestWhen = Format("in second {0}, waiting for {1}", static_cast<int>(Game.Time.UnscaledNow), _doing);
}

std::string Pilot::LongestFrame() const
{
    return Format("The longest frame took {0} ms, {1}.", std::round(_longest * 10000) / 10, _longestWhen);
}

// --- Time ---

void Pilot::Frame()
{
    ++_frames;
    if (Company)
        Company();
    moveHands();
    const bool isTime = Orders.FramesBetweenPictures > 0 ? _frames % Orders.FramesBetweenPictures == 0
                                                         : IsTimeFor(secondsBetweenPictures);
    const bool takesPicture =
        (!Orders.Pictures.empty() || Orders.OnlyDraws) && isTime && (!Orders.OnlyFaults || Eyes.SeeFault());
    if (Renderer* renderer = Game.Find<Renderer>())
        renderer->SkipsFrames = !takesPicture;
    // Null until the scene has been loaded, including the level behind its title screen.
    const LevelManager* levels = builtLevel().empty() ? nullptr : LevelManager::Instance();
    const double before = SecondsOfThread();
    runFrame();
    // After skipped frames, a picture must also draw everything that was left out before.
    const bool catchesUp = takesPicture && Orders.FramesBetweenPictures != 1;
    if (!catchesUp && levels && levels == LevelManager::Instance())
        measure(SecondsOfThread() - before);
    if (takesPicture && !Orders.OnlyDraws)
        takePicture();
    watchRobots();
    const Character* body = Robot() ? Robot() : static_cast<const Character*>(PilotShip::Own());
    body ? Eyes.Look(*body, builtLevel()) : Eyes.Blink();
    Eyes.Follow(_body ? _body.Get() : nullptr, builtLevel());
    if (IsTimeFor(0.5))
        readLabels();
    if (IsTimeFor(secondsBetweenLooks))
        dismissTutorial();
    // The look takes a tenth of a second, which would disturb a game in real time.
    if (Stray && Robot() && IsTimeFor(Orders.InRealTime ? 10 : 1))
        Stray->LookForEdges(*Robot());

    if (!Errors.empty())
        throw GaveUp(Errors[0]);
    constexpr int secondsAMinute = 60;
    if (Orders.Minutes && Game.Time.UnscaledNow >= _beganAt + *Orders.Minutes * secondsAMinute)
        throw Landed();
    if (SecondsSinceItMovedOn() >= mostSecondsWithoutProgress)
    {
        const Vector3 here = _body ? _body->Position() : Vector3();
        std::string news =
            Format("There has been no progress for three minutes. The pilot is waiting for {0}, as {1} at {2}.", _doing,
                   _body ? _body->Name() : "no robot", PlaceOf(here));
        if (const CharacterTracker* everybody = CharacterTracker::Instance())
            for (const Character* enemy : everybody->GetEnemyCharacters())
                news += Format(" {0} is at {1}.", enemy->Name(), PlaceOf(enemy->Position()));
        throw GaveUp(news);
    }
}

void Pilot::moveHands()
{
    Hands.Move();
    if (!Hands.Thumbs())
        return;
    const std::vector<std::string> complaints = Hands.Thumbs()->TakeComplaints();
    if (!Stray) // whoever strays also reaches for buttons that are not there
        for (const std::string& complaint : complaints)
            Errors.push_back(Format("{0}, in second {1}, while the pilot waits for {2}", complaint,
                                    static_cast<int>(Game.Time.UnscaledNow), _doing));
}

double Pilot::lengthOfFrame()
{
    constexpr double secondsBetweenHiccups = 5;
    const double usual = 1.0 / Orders.FramesASecond;
    const bool isLong = Orders.Hiccups && _hiccups.Value() < usual / secondsBetweenHiccups;
    return isLong ? std::max<double>(usual, _hiccups.Float(0.1f, 1)) : usual;
}

void Pilot::runFrame()
{
    const double length = lengthOfFrame();
    if (!Orders.InRealTime)
    {
        Game.Time.FixedFrame = static_cast<float>(length);
        return Game.Frames();
    }
    using std::chrono::duration, std::chrono::steady_clock;
    const auto soonest = _lastFrame + std::chrono::microseconds(static_cast<int64_t>(length * 1000000));
    std::this_thread::sleep_until(soonest);
    const auto now = steady_clock::now();
    Game.Time.FixedFrame = 0;
    Game.Frame(duration<double>(now - std::exchange(_lastFrame, now)).count());
}

void Pilot::Wait(double seconds)
{
    while (Hands.IsClicking())
        Frame();
    constexpr int least = 3; // so that the game can act on a key at every frame rate
    const double end = Game.Time.UnscaledNow + seconds, almostAFrame = 0.5 / Orders.FramesASecond;
    for (int frames = 0; Game.Time.UnscaledNow < end - almostAFrame || (seconds > 0 && frames < least); ++frames)
        Frame();
}

void Pilot::WaitFor(const std::string& what, const std::function<bool()>& condition,
                    const std::function<void()>& meanwhile)
{
    while (!condition())
    {
        _doing = what;
        if (meanwhile && !(Stray && Stray->Frame()))
            meanwhile();
        Frame();
    }
}

void Pilot::MovedOn() { _movedOnAt = Game.Time.UnscaledNow; }
int Pilot::SecondsSinceItMovedOn() const { return static_cast<int>(Game.Time.UnscaledNow - _movedOnAt); }

// --- The robot ---

FirstPersonMover* Pilot::Robot() const
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    FirstPersonMover* robot = everybody ? everybody->GetPlayerRobot() : nullptr;
    return robot && robot->IsAlive() && robot->IsInitialized() && robot->IsPlayerInputEnabled() ? robot : nullptr;
}

void Pilot::WalkTo(const std::string& what, const Vector3& goal, float near, const std::function<bool()>& unless)
{
    WaitFor(
        "its arrival at " + what,
        [&] { return (unless && unless()) || (Robot() && (Robot()->Position() - goal).Flat().Length() < near); },
        [&] { Robot() ? Legs.WalkTowards(*Robot(), goal) : Hands.Step(0, 0); });
    Hands.Step(0, 0);
}

// --- Panels ---

const Button* Pilot::findButton(const std::function<bool(const Button&)>& fits) const
{
    if (Game.Get<Interface>().IgnoresPresses())
        return nullptr;
    for (Selectable* control : Game.Get<Interface>().Selectables())
        if (const Button* button = control->As<Button>(); button && fits(*button) && Hands.CanReach(button->Self()))
            return button;
    return nullptr;
}

void Pilot::Press(const std::string& what, const std::function<bool(const Button&)>& fits)
{
    do
    {
        WaitFor(what, [&] { return findButton(fits); });
        Wait(0.5); // it may still be sliding in
    } while (!findButton(fits));
    Hands.Draw(false); // otherwise the button would not notice the click
    Hands.Click(findButton(fits)->Self());
    Wait(0.1);
}

void Pilot::PressButton(const std::string& method)
{
    Press("a button that calls " + method, [&](const Button& button) { return calls(button, method); });
}

void Pilot::PressLabel(const std::string& textID)
{
    Press("a button that reads " + textID,
          [&](const Button& button)
          {
              const std::string text = LocalizationManager::Instance()->GetTranslatedString(textID);
              return std::ranges::any_of(button.Self().AllBelow<Label>(),
                                         [&](const Label* label) { return EqualIgnoringCase(label->Text, text); });
          });
}

// Tutorial panels can appear at any time, and pause the game.
void Pilot::dismissTutorial()
{
    if (const Button* ok = findButton([](const Button& button)
                                      { return button.FindAbove<TutorialOverlay>() && calls(button, "OnOKClicked"); }))
        Hands.Click(ok->Self());
}

} // namespace tarnwick
