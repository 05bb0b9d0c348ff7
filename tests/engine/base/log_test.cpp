#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/application.h"

namespace engine {

TEST(Log, KeepsTheWholeTextOfExceptions) {
    Application application{{}};
    std::vector<std::string> texts;
    auto listening = application.log->Listen([&](const LogMessage& message) { texts.push_back(message.text); });
    try {
        try {
            throw std::runtime_error("the wall is gone");
        } catch (...) {
            std::throw_with_nested(std::runtime_error("no repair"));
        }
    } catch (...) {
        Log::Exception();
    }
    listening.reset();
    Log::Info("unheard");
    EXPECT_EQ(texts, std::vector<std::string>{"no repair: the wall is gone"});
}

// Listeners that log and that leave while other threads write: nobody waits for ever or is called after leaving.
TEST(Log, IsWrittenByManyThreads) {
    Application application{{}};
    testing::internal::CaptureStderr();
    int heard = 0, answers = 0;
    auto answering = application.log->Listen([&](const LogMessage& message) {
        if (message.text == "question") Log::Info("answer");
    });
    auto counting = application.log->Listen([&](const LogMessage& message) {
        ++heard;
        answers += message.text == "answer";
    });
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread)
        threads.emplace_back([&] {
            for (int i = 0; i < 200; ++i) {
                auto passing = std::make_unique<int>(0);
                auto listening = application.log->Listen([&](const LogMessage&) { ++*passing; });
                Log::Info("question");
                listening.reset();
                passing.reset();
            }
        });
    for (auto& thread : threads) thread.join();
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(heard, 1600);
    EXPECT_EQ(answers, 800);
}

}  // namespace engine
