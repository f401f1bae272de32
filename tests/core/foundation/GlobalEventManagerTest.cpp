#include "core/foundation/GlobalEventManager.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Hearer : public Component
{
public:
    std::string Heard;
    void Plain() { Heard += "p"; }
    void Number(int value) { Heard += std::to_string(value); }
    void Text(const std::string& text) { Heard += text; }
    void Other(Hearer* who) { Heard += who ? "o" : "none"; }
    void Failing() { throw std::runtime_error("broken listener"); }
};

// True if the code compiles.
template <class Argument, class Method>
concept Hears = requires(GlobalEventManager& events, Hearer& hearer, Event<Argument> event, Method method)
{
    events.AddEventListener(event, &hearer, method);
};
template <class Argument, class... T>
concept Carries = requires(GlobalEventManager& events, Event<Argument> event, T... argument)
{
    events.Dispatch(event, argument...);
};
static_assert(Hears<void, decltype(&Hearer::Plain)> && Hears<int, decltype(&Hearer::Number)> &&
              Hears<std::string, decltype(&Hearer::Text)>);
static_assert(!Hears<int, decltype(&Hearer::Plain)> && !Hears<void, decltype(&Hearer::Number)> &&
              !Hears<float, decltype(&Hearer::Number)> && !Hears<Component*, decltype(&Hearer::Other)>);
static_assert(Carries<void> && Carries<Component*, Hearer*> && !Carries<int> && !Carries<void, int> &&
              !Carries<Hearer*, Component*>);

struct EventTest : testing::Test
{
    TestApp App;
    GlobalEventManager& Events = App.World.Create("Events").Add<GlobalEventManager>();
    Hearer& A = App.World.Create("A").Add<Hearer>();
    Hearer& B = App.World.Create("B").Add<Hearer>();
};
} // namespace

TEST_F(EventTest, ListenersHearTheirKindInOrderOfRegistration)
{
    Events.AddEventListener("x", &A, &Hearer::Number);
    Events.AddEventListener("x", &A, &Hearer::Text);
    Events.AddEventListener("x", &A, &Hearer::Other);
    Events.AddEventListenerOnce("x", &A, &Hearer::Plain);
    Events.Dispatch<int>("x", 7);
    Events.Dispatch<std::string>("x", "t");
    Events.Dispatch<Hearer*>("x", nullptr);
    Events.Dispatch<float>("x", 1.5f);
    EXPECT_EQ(A.Heard, "7tnone"); // the first dispatch with an argument removed the one-time listener, which takes none
    EXPECT_THROW(Events.Dispatch("x"), std::logic_error);
    EXPECT_EQ(App.Errors.size(), 10u) << "one for each listener that was left out";
    EXPECT_NE(App.Errors.at(0).find("'x' was dispatched"), std::string::npos);
    App.Errors.clear();

    Events.AddEventListener("twice", &B, &Hearer::Plain);
    Events.AddEventListener("twice", &B, &Hearer::Plain);
    Events.Dispatch("twice");
    Events.RemoveEventListener("twice", &B, &Hearer::Plain);
    Events.RemoveEventListener("twice", &A, &Hearer::Plain); // B was never registered
    Events.Dispatch("twice");
    EXPECT_EQ(B.Heard, "ppp");
    Events.Dispatch("Twice");
    EXPECT_EQ(B.Heard, "ppp");
}

TEST_F(EventTest, ListsMayChangeDuringADispatch)
{
    Events.AddEventListener("x", Callback<>(A,
                                            [&]
                                            {
                                                Events.RemoveEventListener("x", &B, &Hearer::Plain);
                                                Events.AddEventListener("x", &A, &Hearer::Plain);
                                                Events.Dispatch("inner");
                                            }));
    Events.AddEventListener("x", &B, &Hearer::Plain);
    Events.AddEventListener("inner", &B, &Hearer::Plain);
    Events.Dispatch("x");
    EXPECT_EQ(B.Heard, "pp"); // removed after the dispatch had begun
    EXPECT_EQ(A.Heard, "");   // added after the dispatch had begun

    // One-time listeners that add another one. Without an argument, the new one is dropped without being called. With
    // an argument, it is called.
    Events.AddEventListenerOnce("once",
                                Callback<>(A, [&] { Events.AddEventListenerOnce("once", &A, &Hearer::Plain); }));
    Events.Dispatch("once");
    Events.Dispatch("once");
    EXPECT_EQ(A.Heard, "");
    Events.AddEventListenerOnce(
        "typed", Callback<int>(A, [&](int) { Events.AddEventListenerOnce("typed", &A, &Hearer::Number); }));
    Events.Dispatch<int>("typed", 4);
    Events.Dispatch<int>("typed", 5);
    EXPECT_EQ(A.Heard, "4");
}

TEST_F(EventTest, AFailingListenerEndsTheDispatchAndKeepsOneTimeListeners)
{
    Events.AddEventListener("x", &A, &Hearer::Failing);
    Events.AddEventListener("x", &B, &Hearer::Plain);
    Events.AddEventListenerOnce("x", &B, &Hearer::Plain);
    EXPECT_THROW(Events.Dispatch("x"), std::runtime_error);
    EXPECT_EQ(B.Heard, "");
    Events.AddEventListenerOnce("x", &A, &Hearer::Number);
    A.Self().DestroyNow(); // destroyed listeners are ignored
    Events.Dispatch("x");
    EXPECT_EQ(B.Heard, "pp");
}

TEST_F(EventTest, DestroyedListenersOfRareEventsAreForgotten)
{
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i)
    {
        Hearer& brief = App.World.Create("Brief").Add<Hearer>();
        Events.AddEventListener("rare", Callback<>(brief, [held] {}));
        brief.Self().DestroyNow();
    }
    EXPECT_LT(held.use_count(), 10);
}

TEST_F(EventTest, TheLastManagerMadeIsTheInstanceUntilItIsDestroyed)
{
    GlobalEventManager& second = App.World.Create("Again").Add<GlobalEventManager>();
    EXPECT_EQ(GlobalEventManager::Instance(), &second);
    second.DestroyNow();
    EXPECT_FALSE(GlobalEventManager::Instance());
    DispatchEvent("nobody there");
    {
        TestApp other;
        other.World.Create("Events").Add<GlobalEventManager>();
        EXPECT_TRUE(GlobalEventManager::Instance());
    }
    EXPECT_FALSE(GlobalEventManager::Instance()); // each game has its own manager
}

TEST(GlobalEvents, ThreeNamesDifferFromTheirIdentifiers)
{
    EXPECT_EQ(GlobalEvents::LevelEditorLevelOpened, "LevelEditorFileOpened");
    EXPECT_EQ(GlobalEvents::LevelEditorLevelChanged, "LevelEditorFileChanged");
    EXPECT_EQ(GlobalEvents::LevelEditorLevelSaved, "LevelEditorFileSaved");
}

} // namespace tarnwick
