#include "tools/speech/Voice.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Voice, SpeaksChineseInSyllables)
{
    Sox sox;
    const Voice voice = ReadVoice("voice f2\nlayer\n", [](const std::string&) { return ""; });
    // Read as English, each syllable would be followed by the number of its tone: "ren two lei four".
    EXPECT_LT(static_cast<double>(Record(sox, voice, "zh-CN", "人类赢了", 150).size()) / RateOfVoices, 1.5);
}

} // namespace tarnwick
