#include "engine/base/Worker.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
TEST(WorkerTest, DoesAllInTurnOnAThreadOfItsOwnAndGoesOnAfterAFailure)
{
    std::string told;
    std::thread::id place;
    {
        Worker worker;
        worker.Post([&] { place = std::this_thread::get_id(); });
        worker.Post([] { throw std::runtime_error("lost"); });
        worker.Post([&] { told += "a"; });
        EXPECT_THROW(worker.Do([] { throw std::logic_error("here"); }), std::logic_error);
        EXPECT_EQ(told, "a");
        EXPECT_NE(place, std::this_thread::get_id());
        EXPECT_EQ(worker.TakeFailures().size(), 1u);
        EXPECT_TRUE(worker.TakeFailures().empty());
        worker.Post([&] { told += "b"; });
    }
    EXPECT_EQ(told, "ab");
}
} // namespace

} // namespace tarnwick
