/*
 * Checks that a folder lock holds between processes and ends with its owner, using forked children
 * as the other game.
 */
#include "engine/base/FolderLock.h"
#include "engine/app/TestApp.h"
#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

TEST(FolderLock, LastsAsLongAsTheProcessThatHasTheFolder)
{
    TestApp app;
    const std::string folder = app.Settings.Saves + "/new/folder";
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t first = fork();
    if (first == 0)
    {
        const FolderLock lock(folder);
        // The byte tells the parent that the lock is held; without it, the parent could try the
        // folder first.
        if (write(ready[1], "", 1) == 1)
            pause();
        _exit(1);
    }
    char begun = 0;
    ASSERT_EQ(read(ready[0], &begun, 1), 1);
    const FolderLock second(folder);
    EXPECT_TRUE(second.IsTaken());
    EXPECT_EQ(second.Holder(), std::to_string(first));

    // The killer strikes after 0.3 seconds, while the parent is already waiting in the lock's
    // constructor.
    const pid_t killer = fork();
    if (killer == 0)
    {
        usleep(300'000);
        _exit(kill(first, SIGKILL));
    }
    EXPECT_FALSE(FolderLock(folder, std::chrono::minutes(1)).IsTaken()) << "it waits for a game that is ending";
    waitpid(first, nullptr, 0);
    waitpid(killer, nullptr, 0);
    EXPECT_FALSE(FolderLock(folder).IsTaken());
    close(ready[0]);
    close(ready[1]);
}

// Nothing can be created below /dev/null, as it is not a folder.
TEST(FolderLock, AFolderThatCannotBeReservedCountsAsFree) { EXPECT_FALSE(FolderLock("/dev/null/saves").IsTaken()); }

} // namespace tarnwick
