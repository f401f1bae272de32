#include "tests/engine/world/WorldFixture.h"

namespace tarnwick
{

namespace
{
/// Counts its callbacks, and does something drastic in one of them, once.
class Puppet : public Component
{
public:
    struct Life
    {
        int Created = 0, Enabled = 0, Disabled = 0, Started = 0, Destroyed = 0;
    };
    std::shared_ptr<Life> Counted = std::make_shared<Life>();
    std::string When;
    std::function<void(Puppet&)> Act;
    Ref<Object> Top;

    void OnCreated() override { ++Counted->Created, now("OnCreated"); }
    void OnEnabled() override { ++Counted->Enabled, now("OnEnabled"); }
    void OnStarted() override { ++Counted->Started, now("OnStarted"); }
    void OnPostStart() override { now("OnPostStart"); }
    void OnPhysicsStep() override { now("OnPhysicsStep"); }
    void OnFrame() override { now("OnFrame"); }
    void OnLateFrame() override { now("OnLateFrame"); }
    void OnDisabled() override { ++Counted->Disabled, now("OnDisabled"); }
    void OnDestroyed() override { ++Counted->Destroyed, now("OnDestroyed"); }

private:
    void now(const char* callback)
    {
        if (When == callback)
            if (auto act = std::exchange(Act, nullptr))
                act(*this);
    }
};
} // namespace

TEST_F(WorldTest, WhateverCallbacksDoNothingHappensTwiceOrIsLeft)
{
    const std::pair<const char*, void (*)(Puppet&)> acts[] = {
        {"end the object", [](Puppet& p) { p.Self().DestroyNow(); }},
        {"end the component", [](Puppet& p) { p.DestroyNow(); }},
        {"end the parent", [](Puppet& p) { p.Self().Parent()->DestroyNow(); }},
        {"end everything", [](Puppet& p) { p.Top->DestroyNow(); }},
        {"end it later", [](Puppet& p) { p.Self().Destroy(), p.Destroy(), p.Self().Parent()->Destroy(); }},
        {"end all around", [](Puppet& p) { p.Top->DestroyChildren(); }},
        {"switch the object", [](Puppet& p) { p.Self().SetActive(!p.Self().IsActiveSelf()); }},
        {"switch the parent", [](Puppet& p) { p.Self().Parent()->SetActive(!p.Self().Parent()->IsActiveSelf()); }},
        {"switch the component", [](Puppet& p) { p.SetEnabled(!p.IsEnabled()); }},
        {"leave", [](Puppet& p) { p.Self().SetParent(nullptr); }},
        {"take the parent along", [](Puppet& p) { p.Self().SetParent(nullptr), p.Top->SetParent(&p.Self()); }},
        {"add another", [](Puppet& p) { p.Self().Add<Puppet>(); }},
        {"make a child", [](Puppet& p) { App::Current().World.Create("New", &p.Self()).Add<Puppet>(); }},
        {"copy all", [](Puppet& p) { App::Current().World.Instantiate(*p.Top); }},
    };
    for (const char* when : {"OnCreated", "OnEnabled", "OnStarted", "OnPostStart", "OnPhysicsStep", "OnFrame",
                             "OnLateFrame", "OnDisabled", "OnDestroyed"})
        for (const auto& [what, act] : acts)
        {
            SCOPED_TRACE(std::string(what) + " in " + when);
            std::vector<std::shared_ptr<Puppet::Life>> lives;
            Object& top = app().World.Create("Top");
            top.SetActive(false);
            Object* under = &top;
            for (const char* name : {"Parent", "Actor", "Below"})
            {
                under = &app().World.Create(name, under);
                for (int i = 0; i < 3; ++i)
                    lives.push_back(under->Add<Puppet>().Counted);
            }
            Puppet* actor = app().World.FindNamed("Top/Parent/Actor")->All<Puppet>()[1];
            actor->When = when;
            actor->Act = act;
            actor->Top = top;
            Ref<Object> kept = top;
            top.SetActive(true);
            frames(2);
            if (kept)
                kept->SetActive(false);
            if (kept)
                kept->SetActive(true);
            frames(1);
            for (Object* root : std::vector<Object*>(app().World.Roots().begin(), app().World.Roots().end()))
                root->Destroy();
            frames(1);
            app().World.Clear(); // removes objects created while others were destroyed
            EXPECT_EQ(app().World.Roots().size(), 0u);
            EXPECT_EQ(app().World.ObjectCount(), 0u);
            EXPECT_EQ(app().World.ComponentCount(), 0u);
            for (const auto& life : lives)
            {
                EXPECT_LE(life->Created, 1);
                EXPECT_LE(life->Started, 1);
                EXPECT_EQ(life->Destroyed, life->Created);
                EXPECT_EQ(life->Enabled, life->Disabled);
            }
        }
    EXPECT_EQ(Errors, std::vector<std::string>());
}

TEST_F(WorldTest, OneThatHidesItsNeighbourDoesNotKeepItFromBeingCreated)
{
    Object& top = app().World.Create("Top");
    top.SetActive(false);
    Puppet& hider = top.Add<Puppet>();
    hider.When = "OnCreated";
    hider.Act = [](Puppet& p) { p.Self().Child(0).SetActive(false); };
    app().World.Create("Page", &top).Add<Witness>().Mark = "hidden";
    diary();
    top.SetActive(true);
    EXPECT_EQ(diary(), "hidden+ ");
}

TEST_F(WorldTest, WhatIsGoneTakesNothingAlong)
{
    Object& gone = app().World.Create("Gone");
    Object& other = app().World.Create("Other");
    gone.DestroyNow(); // its memory is kept until the end of the frame
    EXPECT_THROW(app().World.Create("Child", &gone), MissingReference);
    EXPECT_THROW(app().World.Instantiate(other, Placement(gone)), MissingReference);
    EXPECT_THROW(other.SetParent(&gone), MissingReference);
    EXPECT_THROW(gone.Add<Counter>(), MissingReference);
    EXPECT_THROW(app().World.Instantiate(gone), MissingReference);
    Counter& removed = other.Add<Counter>();
    removed.DestroyNow();
    EXPECT_THROW(app().World.Instantiate(removed), MissingReference);
    gone.SetParent(&other);
    EXPECT_EQ(other.ChildCount(), 0);
    gone.SetParent(nullptr);
    EXPECT_EQ(app().World.Roots().size(), 1u);
    frames(1);
    EXPECT_EQ(app().World.ObjectCount(), 1u);

    // Destroying an object is final, even if it gets another parent afterwards.
    Object& box = app().World.Create("Box", &other);
    app().World.Create("Lid", &box);
    box.Destroy();
    box.SetParent(nullptr);
    other.DestroyChildren();
    frames(1);
    EXPECT_EQ(app().World.ObjectCount(), 1u);
}

TEST_F(WorldTest, AnEndingSceneLeavesNothingToTheNext)
{
    write("scenes/Next.scene", R"({ "objects": [ { "name": "First" } ] })");
    for (int i = 0; i < 3; ++i)
    {
        Puppet& bomb = app().World.Create("Bomb").Add<Puppet>();
        bomb.When = "OnDestroyed";
        bomb.Act = [](Puppet&)
        {
            Puppet& debris = App::Current().World.Create("Debris").Add<Puppet>();
            debris.When = "OnDestroyed";
            debris.Act = [](Puppet&) { App::Current().World.Create("Dust"); };
        };
    }
    app().Routines.Start(
        []() -> Routine
        {
            co_await EndOfFrame();
            App::Current().World.FindNamed("Bomb")->Destroy(); // runs in this same frame
        }());
    app().World.LoadScene("Next");
    frames(1);
    ASSERT_EQ(app().World.Roots().size(), 1u);
    EXPECT_EQ(app().World.Roots()[0]->Name, "First");
    EXPECT_EQ(Errors, std::vector<std::string>());
}

TEST_F(WorldTest, AComponentThatCannotBeReadCostsItsLineOnly)
{
    class Broken : public Component
    {
    public:
        Broken() { throw std::runtime_error("no such luck"); }
    };
    class Picky : public Component
    {
    public:
        float Size = 2;
        std::vector<Ref<Object>> Parts;
        static void Describe(TypeOf<Picky>& type)
        {
            type.Field("Size", &Picky::Size).Range(1, 10);
            type.Field("Parts", &Picky::Parts);
            type.AfterReading(&Picky::check);
        }
        void check()
        {
            note(std::to_string(Parts.size()) + (Parts.empty() || Parts[0] ? "" : " none yet"));
            Parts.resize(100); // can move the list in memory
            if (Size == 3)
                throw std::runtime_error("three is odd");
        }
    };
    app().Types.Add<Broken, Picky>();
    write("Part.template", R"({ "name": "Part", "components": [ { "Picky": { "Parts": ["."] } } ] })");
    write("scenes/Odd.scene", R"({ "objects": [
        { "name": "A", "components": [ { "Broken": {} },
            { "Picky": { "Size": 0 } } ] },
        { "name": "B", "components": [ { "Picky": { "Size": 3, "Parts": ["A", "C"],
            "Parts": ["C"] } } ] },
        { "name": "C", "children": [ { "template": "Part", "name": "P" } ] },
        { "template": "Part", "children": [ 7 ], "components": [ { "Picky": { "Parts": ["A"] } } ],
          "components": [ { "Picky": { "Parts": ["A", "B"] } } ] },
        "D" ] })");
    app().World.LoadScene("Odd");
    frames(2);
    EXPECT_EQ(Errors, (std::vector<std::string>{
                          "scenes/Odd.scene:2: no such luck",
                          "scenes/Odd.scene:3: Picky.Size must be between 1.0 and 10.0",
                          "scenes/Odd.scene:5: 'Parts' is given twice",
                          "scenes/Odd.scene:7: expected a record, found a whole number",
                          "scenes/Odd.scene:8: this Picky is already configured above",
                          "scenes/Odd.scene:9: expected a record, found text",
                          "scenes/Odd.scene:4: Picky cannot be used: three is odd",
                      }));
    EXPECT_EQ(app().World.FindNamed("A")->Find<Picky>()->Size, 2); // keeps its value, since the new one is invalid
    EXPECT_EQ(diary(), "1 0 2 1 ");
    EXPECT_EQ(app().World.Roots().size(), 4u);
}

TEST_F(WorldTest, RoutinesEndHoweverTheyAreStopped)
{
    class Walker : public Component
    {
    public:
        Running Me;
        std::function<void()> Middle;
        Routine Walk()
        {
            std::shared_ptr<void> held(nullptr, [](void*) { note("released"); });
            co_await NextFrame();
            Middle();
            note("ran on");
            co_await NextFrame();
            note("again");
        }
    };
    Walker& walker = app().World.Create("Walker").Add<Walker>();
    auto run = [&](std::function<void()> middle)
    {
        walker.Middle = std::move(middle);
        walker.Me = walker.Start(walker.Walk());
        frames(3);
        return diary();
    };
    EXPECT_EQ(run([&] { walker.Me.Stop(); }), "ran on released ");
    EXPECT_FALSE(walker.Me.IsRunning());
    EXPECT_EQ(run([&] { walker.StopRoutines(); }), "ran on released ");
    EXPECT_EQ(run([&] { walker.Self().SetActive(false), walker.Self().SetActive(true); }), "ran on released ");
    // Disabling a component does not stop its routine. Deactivating its object does.
    EXPECT_EQ(run([&] { walker.SetEnabled(false); }), "ran on again released ");
    EXPECT_EQ(run([&] { walker.Self().SetActive(false); }), "ran on released ");
    EXPECT_FALSE(walker.Start(walker.Walk()).IsRunning());
    diary();
    walker.Self().SetActive(true);
    Running quick = walker.Start([]() -> Routine { co_return; }());
    EXPECT_FALSE(quick.IsRunning());
    walker.Start(
        [](Walker& self) -> Routine
        {
            std::shared_ptr<void> held(nullptr, [](void*) { note("released"); });
            co_await Until([&self] { return self.StopRoutines(), note("asked"), true; });
            note("ran on");
        }(walker));
    frames(2);
    EXPECT_EQ(diary(), "asked released ");
    EXPECT_EQ(run([&] { walker.Self().DestroyNow(); }), "ran on released ");
    EXPECT_EQ(app().Routines.Count(), 0u);
}

TEST_F(WorldTest, TheTrailNamesDelayedCallsAndCallsByName)
{
    class Bell : public Component
    {
    public:
        static void Describe(TypeOf<Bell>& type) { type.Method("Ring", &Bell::Ring); }
        void Ring() { throw std::runtime_error("cracked"); }
    };
    std::string trace;
    app().Log.Subscribe([&](const LogEntry& entry) { trace = entry.Trace; });
    Bell& bell = app().World.Create("Bell").Add<Bell>();
    bell.After(0, BoundCall{bell.Self(), "Ring"});
    frames(1);
    EXPECT_EQ(trace, "Bell.Ring\nBell.delayed call");
}

TEST(App, WhatEndsWithItCanStillAskIt)
{
    struct Farewell
    {
        std::vector<std::string>* Said = nullptr;
        ~Farewell() { Said->push_back(App::Current().Settings.Saves); }
    };
    class Asking : public Component
    {
    public:
        ~Asking() override { Name(), App::Current().Kept<Farewell>().Said->push_back("component"); }
        void OnDestroyed() override { App::Current().Kept<Farewell>().Said->push_back("ended"); }
    };
    class Polite : public System
    {
    public:
        ~Polite() override { App::Current().Kept<Farewell>().Said->push_back("system"); }
    };
    std::vector<std::string> said;
    auto first = std::make_unique<App>(quiet());
    std::optional<App::Entered> inFirst(std::in_place, *first);
    App second(quiet());
    App::Entered inSecond(second);
    {
        App::Entered here(*first);
        first->Kept<Farewell>().Said = &said;
        first->Add<Polite>();
        first->Types.Add<Asking>();
        first->World.Create("Live").Add<Asking>();
        first->World.CreateTemplate("Template").Add<Asking>();
        first->Routines.Start([](std::shared_ptr<void>) -> Routine
                              { co_await Seconds(9); }(std::shared_ptr<void>(
                                  nullptr, [](void*) { App::Current().Kept<Farewell>().Said->push_back("routine"); })));
    }
    inFirst.reset(); // not in the reverse order of creation
    first.reset();
    EXPECT_EQ(said, (std::vector<std::string>{"ended", "component", "routine", "system", "component", quiet().Saves}));
    EXPECT_EQ(&App::Current(), &second);
}

TEST_F(WorldTest, SignalsForgetListenersThatAreGone)
{
    class Listener : public Component
    {
    public:
        void Hear() {}
    };
    Signal<> rare;
    for (int i = 0; i < 1000; ++i)
    {
        Listener& listener = app().World.Create("Listener").Add<Listener>();
        rare.Add(&listener, &Listener::Hear);
        listener.Self().DestroyNow();
    }
    EXPECT_LT(rare.Count(), 10u);
}

TEST_F(WorldTest, SiblingsChangePlaces)
{
    Object& list = app().World.Create("List");
    for (const char* name : {"a", "b", "c", "d"})
        app().World.Create(name, &list);
    auto order = [&]
    {
        std::string all;
        for (Object* child : list.Children())
            all += child->Name;
        return all;
    };
    uint32_t stamp = list.ChildrenStamp();
    list.ChildNamed("a")->PutBefore(*list.ChildNamed("d"));
    EXPECT_EQ(order(), "bcad");
    EXPECT_NE(list.ChildrenStamp(), stamp);
    list.ChildNamed("d")->PutBefore(*list.ChildNamed("c"));
    EXPECT_EQ(order(), "bdca");
    list.ChildNamed("a")->MakeFirst();
    EXPECT_EQ(order(), "abdc");
}

} // namespace tarnwick
