/*
 * Checks that a secret kept in a file stays the same, is readable by its owner alone and is
 * replaced when damaged.
 */
#include "engine/base/Secret.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Secret, StaysWithItsUser)
{
    TestApp app;
    const std::string path = app.Settings.Saves + "/deep/secret";
    // A leftover file of this name must not keep the secret from being made.
    Files::WriteText(path + ".new", "left by a crash");
    const std::string secret = Secret::OfFile(path);
    EXPECT_EQ(secret.size(), 64u);
    EXPECT_EQ(Secret::OfFile(path), secret);
    const auto permissions = [&] { return static_cast<int>(std::filesystem::status(path).permissions()); };
    EXPECT_EQ(permissions(), 0600);
    // Reading an existing secret must also narrow permissions that have become too wide.
    std::filesystem::permissions(path, std::filesystem::perms(0644));
    Secret::OfFile(path);
    EXPECT_EQ(permissions(), 0600);
    Files::WriteText(path, "torn");
    EXPECT_NE(Secret::OfFile(path), secret);

    EXPECT_EQ(Secret::Derived(secret, "a"), Secret::Derived(secret, "a"));
    EXPECT_NE(Secret::Derived(secret, "a"), Secret::Derived(secret, "b"));
    EXPECT_NE(Secret::Derived(secret, "a"), secret);
}

} // namespace tarnwick
