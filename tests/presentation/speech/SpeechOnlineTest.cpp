#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(SpeechOnline, TheServerChoosesTheWordsAndTheClientsSpeak)
{
    const auto network = LocalNetwork::Make();
    GameApp server;
    SpeechAudioManager& silent = *SpeechAudioManager::Instance();
    TheSession().StartServer(network->Server(), "here");

    GameApp client;
    SpeechAudioManager& speaker = *SpeechAudioManager::Instance();
    const auto until = [&](const std::function<bool()>& condition)
    {
        return client.RunUntil(
            [&]
            {
                network->Pass(1.0 / 60);
                App::Entered there(server);
                server.Frames();
                return condition();
            });
    };
    TheSession().StartClient(network->Client());
    const Session& session = TheSession();
    ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
    TheSession().Join(session.Offers()[0].Id);
    ASSERT_TRUE(until([&] { return session.IsConnected(); }));

    {
        App::Entered there(server);
        silent.PlaySequence("GenericVictory", false, 0);
        silent.PlaySequence("Nobody says this", false, 0);
        silent.PlayOneOffAudioClip("AnnounceVictory", 0);
    }
    EXPECT_TRUE(until([&] { return speaker.IsAnyoneSpeaking(); }));
    EXPECT_FALSE(silent.IsAnyoneSpeaking());
    const auto plays = [&](const SpeechAudioManager& of, const std::string& line)
    {
        int count = 0;
        for (int i = 0; i < 10; ++i)
            count += of.GetPlayCount(line + "-" + std::to_string(i));
        return count;
    };
    EXPECT_TRUE(until([&] { return plays(speaker, "AnnounceVictory") == 1; }));
    EXPECT_EQ(plays(speaker, "GenericVictory"), 1);
    EXPECT_EQ(plays(silent, "GenericVictory") + plays(silent, "AnnounceVictory"), 0);
    EXPECT_LT(silent.GetTimeSinceLastSequenceStartServer(), 5);
}

} // namespace tarnwick
