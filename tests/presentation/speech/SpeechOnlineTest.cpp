#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct SpeechOnline : testing::Test
{
    std::shared_ptr<LocalNetwork> Network = LocalNetwork::Make();
    GameApp Server;
    SpeechAudioManager& Silent = *SpeechAudioManager::Instance();
    GameApp Client{};
    SpeechAudioManager& Speaker = *SpeechAudioManager::Instance();

    void SetUp() override
    {
        {
            App::Entered there(Server);
            TheSession().StartServer(Network->Server(), "here");
        }
        TheSession().StartClient(Network->Client());
        const Session& session = TheSession();
        ASSERT_TRUE(Until([&] { return !session.Offers().empty(); }));
        TheSession().Join(session.Offers()[0].Id);
        ASSERT_TRUE(Until([&] { return session.IsConnected(); }));
    }
    bool Until(const std::function<bool()>& condition)
    {
        return Client.RunUntil(
            [&]
            {
                Network->Pass(1.0 / 60);
                App::Entered there(Server);
                Server.Frames();
                return condition();
            });
    }
    void Ask(const std::string& line)
    {
        App::Entered there(Server);
        Silent.PlaySequence(line, false, 0);
    }
    static int Plays(const SpeechAudioManager& of, const std::string& line)
    {
        int count = 0;
        for (int i = 0; i < 10; ++i)
            count += of.GetPlayCount(line + "-" + std::to_string(i));
        return count;
    }
};
} // namespace

TEST_F(SpeechOnline, TheServerChoosesTheWordsAndTheClientsSpeak)
{
    Ask("GenericVictory");
    Ask("Nobody says this");
    {
        App::Entered there(Server);
        Silent.PlayOneOffAudioClip("AnnounceVictory", 0);
    }
    EXPECT_TRUE(Until([&] { return Speaker.IsAnyoneSpeaking(); }));
    EXPECT_FALSE(Silent.IsAnyoneSpeaking());
    EXPECT_TRUE(Until([&] { return Plays(Speaker, "AnnounceVictory") == 1; }));
    EXPECT_EQ(Plays(Speaker, "GenericVictory"), 1);
    EXPECT_EQ(Plays(Silent, "GenericVictory") + Plays(Silent, "AnnounceVictory"), 0);
    EXPECT_LT(Silent.GetTimeSinceLastSequenceStartServer(), 5);
}

} // namespace tarnwick
