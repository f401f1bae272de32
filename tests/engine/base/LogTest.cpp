/*
 * Checks how a log passes entries to its listeners, above all when those change the list, throw or
 * write to the log themselves.
 */
#include "engine/base/Log.h"
#include <gtest/gtest.h>
#include <stdexcept>

using namespace tarnwick;

namespace
{

struct LogTest : testing::Test
{
    LogTest() { Log.Echo = false; }

    tarnwick::Log Log;
    std::vector<std::string> Seen;
};

} // namespace

TEST_F(LogTest, TellsListenersTheKindTextAndTrail)
{
    LogEntry seen;
    Log.Trail = [] { return std::string("JumpPad.OnTriggerEnter"); };
    Log.Subscribe([&](const LogEntry& entry) { seen = entry; });
    Log.Write(LogKind::Exception, "missing");
    EXPECT_EQ(seen.Kind, LogKind::Exception);
    EXPECT_EQ(seen.Text, "missing");
    EXPECT_EQ(seen.Trace, "JumpPad.OnTriggerEnter");
}

TEST_F(LogTest, ListenersMayComeAndGoWhileTheyAreCalled)
{
    int second = 0;
    int first = Log.Subscribe(
        [&](const LogEntry& entry)
        {
            Seen.push_back("first " + entry.Text);
            // The listener goes on using its captures after removing itself, so the log must keep
            // it alive until it returns. The second must not hear "a" any more, and the late one
            // hears only from "b" on.
            Log.Unsubscribe(first);
            Log.Unsubscribe(second);
            Log.Subscribe([&](const LogEntry& e) { Seen.push_back("late " + e.Text); });
        });
    second = Log.Subscribe([&](const LogEntry&) { Seen.push_back("never"); });
    Log.Message("a");
    Log.Message("b");
    EXPECT_EQ(Seen, (std::vector<std::string>{"first a", "late b"}));
}

TEST_F(LogTest, SurvivesListenersThatFailOrAnswer)
{
    Log.Subscribe([&](const LogEntry&) { throw std::runtime_error("on purpose"); });
    Log.Subscribe(
        [&](const LogEntry& entry)
        {
            Seen.push_back(entry.Text);
            // Each answer calls this listener again, so the log has to end the chain itself. If
            // the first error gives three entries, the second must bring the total to six, which
            // shows that the limit starts afresh.
            Log.Error("again");
        });
    Log.Error("once");
    EXPECT_GT(Seen.size(), 1u);
    size_t before = Seen.size();
    Log.Error("once more");
    EXPECT_EQ(Seen.size(), before * 2);
}
