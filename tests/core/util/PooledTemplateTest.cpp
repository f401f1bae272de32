#include "core/util/DestroyPooledAfterWait.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Both modes of the pool behave the same for their callers.
struct PoolTest : testing::TestWithParam<bool>
{
    TestApp App;
    PooledTemplate Pool;
    void SetUp() override
    {
        Object& root = App.World.CreateTemplate("Spark");
        Pool.PooledObjectTemplate = root.Add<PooledObject>();
        root.Add<DestroyPooledAfterWait>();
        Pool.Template = root;
        Pool.UsePooledObjects = GetParam();
        Pool.AddPoolReference = true;
    }
};
} // namespace

TEST_P(PoolTest, TakesTheFirstThatIsSwitchedOff)
{
    Object* a = Pool.InstantiateNewObject();
    Object* b = Pool.InstantiateNewObject();
    Object* c = Pool.InstantiateNewObject();
    EXPECT_EQ(Pool.GetNumActiveObjects(), 3);
    Pool.DestroyObject(*b);
    Pool.DestroyObject(*a);
    EXPECT_EQ(Pool.GetAllActiveObjects(), std::vector<Object*>{c});
    EXPECT_NE(Pool.InstantiateNewObject(true), a);
    EXPECT_EQ(Pool.InstantiateNewObject(), a);
    a->DestroyNow(); // destroys it without telling the pool
    EXPECT_EQ(Pool.InstantiateNewObject(), b);
    Pool.DestroyAllObjects();
    EXPECT_EQ(Pool.GetNumActiveObjects(), 0);
    EXPECT_EQ(Pool.GetAllInstantiatedObjects().size(), 3u);
    EXPECT_TRUE(App.Errors.empty());
}

TEST_P(PoolTest, KeepsNoMoreThanItsLimit)
{
    Pool.MaxCount = 5;
    Pool.UnparentOnDisable = true;
    Object& level = App.World.Create("Level");
    std::vector<Object*> all;
    for (int i = 0; i < 6; ++i)
    {
        all.push_back(Pool.InstantiateNewObject());
        all.back()->SetParent(&level);
    }
    Pool.DestroyObject(*all[3]);
    App.Frames();
    EXPECT_EQ(Pool.GetAllInstantiatedObjects().size(), 5u);
    Pool.DestroyObject(*all[0]);
    EXPECT_FALSE(all[0]->Parent());
    Pool.DestroyObject(*all[1], false);
    App.Frames();
    EXPECT_EQ(Pool.GetAllInstantiatedObjects().size(), 4u);
    level.DestroyNow();
    EXPECT_EQ(Pool.GetAllInstantiatedObjects().size(), 1u);
}

TEST_P(PoolTest, WhatEndsWithTheFrameIsNotUsedAgain)
{
    Pool.MaxCount = 2;
    Object& level = App.World.Create("Level");
    std::vector<Object*> all;
    for (int i = 0; i < 4; ++i)
        all.push_back(Pool.InstantiateNewObject());
    for (Object* one : all)
        Pool.DestroyObject(*one); // two more than the pool keeps, both in one frame
    EXPECT_EQ(Pool.GetAllInstantiatedObjects(), (std::vector<Object*>{all[2], all[3]}));
    all[2]->SetParent(&level);
    level.Destroy(); // as when a level is cleared while the next one reuses its arrows
    EXPECT_EQ(Pool.InstantiateNewObject(), all[3]);
    Ref<Object> fresh = Pool.InstantiateNewObject();
    App.Frames();
    EXPECT_TRUE(fresh);
    EXPECT_EQ(Pool.GetNumActiveObjects(), 2);
}

TEST_P(PoolTest, CountdownsGiveInstancesBackWhileThereIsAPool)
{
    auto pool = std::make_unique<PooledTemplate>(Pool);
    Object* a = pool->InstantiateNewObject();
    Object* b = pool->InstantiateNewObject();
    Object* c = pool->InstantiateNewObject();
    a->Find<DestroyPooledAfterWait>()->StartCountdown(0.05f);
    a->Find<DestroyPooledAfterWait>()->StartCountdown(0.2f);
    b->Find<DestroyPooledAfterWait>()->StartCountdown(0.05f);
    b->Find<DestroyPooledAfterWait>()->StopCountdown();
    App.Frames(9);
    EXPECT_EQ(pool->GetNumActiveObjects(), 3);
    App.Frames(6);
    EXPECT_EQ(pool->GetAllActiveObjects(), (std::vector<Object*>{b, c}));
    pool.reset();
    Ref<Object> last = c;
    c->Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    App.Frames();
    EXPECT_FALSE(last);
}

INSTANTIATE_TEST_SUITE_P(Modes, PoolTest, testing::Bool());

TEST(PooledTemplate, StrangersAreLeftAloneAndPlainObjectsDoNotStopTheGame)
{
    TestApp app;
    PooledTemplate pool;
    pool.Template = app.World.CreateTemplate("Plain");
    Object* plain = pool.InstantiateNewObject();
    pool.DestroyObject(*plain);
    EXPECT_TRUE(app.Errors.empty()); // it only logs a message
    EXPECT_EQ(pool.InstantiateNewObject(), plain);
    Object& stranger = app.World.Create("Stranger");
    stranger.Add<PooledObject>();
    pool.DestroyObject(stranger);
    EXPECT_TRUE(stranger.IsActive());
    ASSERT_EQ(app.Errors.size(), 1u);
    EXPECT_EQ(app.Errors[0].substr(0, 62), "Trying to remove pooled object not created by us! Stranger");
}

TEST(PooledObject, SwitchesOnceAndTells)
{
    TestApp app;
    Object& root = app.World.Create("Effect");
    Object& flame = app.World.Create("Flame", &root);
    auto& pooled = root.Add<PooledObject>();
    pooled.ObjectsToDisable = {flame};
    std::string told;
    pooled.OnActivate.Add(Callback<bool>([&](bool on) { told += on ? "+" : "-"; }));
    pooled.Activate();
    pooled.Deactivate();
    pooled.Deactivate();
    EXPECT_FALSE(flame.IsActive());
    pooled.Activate();
    EXPECT_TRUE(flame.IsActive());
    EXPECT_EQ(told, "-+");
}

} // namespace tarnwick
