/*
 * Puts a folder of the test's own in front of the resource folders and deletes it afterwards.
 */
#pragma once
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

/// An App with data files that the test writes.
class AnimationFixture : public testing::Test
{
protected:
    AnimationFixture() { App.Resources.Folders.insert(App.Resources.Folders.begin(), _data); }
    ~AnimationFixture() override { Files::Delete(_data); }
    void Write(const std::string& name, const std::string& text) { Files::WriteText(_data + "/" + name, text); }

private:
    // Tests in one process share this name, so files left behind would reach the next test; the
    // process id keeps parallel runs apart.
    std::string _data = testing::TempDir() + "tarnwick-animation-" + std::to_string(getpid());

protected:
    TestApp App;
};

} // namespace tarnwick
