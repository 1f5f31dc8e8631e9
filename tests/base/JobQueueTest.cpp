#include "engine/base/JobQueue.h"

#include <gtest/gtest.h>

#include <latch>

namespace {

using namespace cc;

struct JobQueueTest : testing::Test {
    void stepUntil(auto isDone)
    {
        while (!isDone()) scheduler->update(0.1f);
    }

    RefPtr<Scheduler> scheduler = makeRef<Scheduler>();
    std::string story;   // small letters for jobs, capitals for their callbacks on the main thread
};

TEST_F(JobQueueTest, RunsJobsAndTheirCallbacksInOrder)
{
    JobQueue queue("test");
    queue.run([&](std::stop_token) { queue.post([&] { story += "P"; }); }, [&] { story += "A"; }, scheduler);
    queue.run([](std::stop_token) { throw std::runtime_error("a job may fail"); }, [&] { story += "B"; }, scheduler);
    stepUntil([&] { return story.ends_with("B"); });
    EXPECT_EQ(story, "PAB");
    EXPECT_EQ(queue.size(), 0u);
}

TEST_F(JobQueueTest, StopsTheRunningJobAndDropsOthersWhenItIsDestroyed)
{
    auto queue = std::make_unique<JobQueue>("test");
    JobQueue& ending = *queue;
    std::latch isRunning(1);
    const auto untilStopped = [&](std::stop_token stop) {
        isRunning.count_down();
        while (!stop.stop_requested()) std::this_thread::yield();
        story += "a";
        ending.run([&](std::stop_token) { story += "c"; });   // too late: the queue drops it
    };
    queue->run(
        untilStopped, [&] { story += "A"; }, scheduler);
    queue->run([&](std::stop_token) { story += "b"; }, [&] { story += "B"; }, scheduler);
    isRunning.wait();
    queue = nullptr;
    scheduler->update(0.1f);
    EXPECT_EQ(story, "a");
}

TEST_F(JobQueueTest, CanBeEndedOrDestroyedByACallback)
{
    auto queue = std::make_unique<JobQueue>("test");
    const auto nothing = [](std::stop_token) {};
    queue->run(
        nothing, [&] { queue->end(); }, scheduler);
    queue->waitUntilIdle();
    scheduler->update(0.1f);
    queue->run(
        nothing, [&] { queue = nullptr; }, scheduler);
    stepUntil([&] { return !queue; });
}

}
