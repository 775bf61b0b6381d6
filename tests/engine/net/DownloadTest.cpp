#include "engine/data/DownloadCache.h"
#include "engine/data/Files.h"
#include "engine/net/Frames.h"
#include "engine/net/Http.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

using namespace engine;

namespace {

// One version after the other, until somebody kills it.
[[noreturn]] void LoadForEver(const DownloadCache& cache, const std::string& url) {
    HttpClient client;
    for (int version = 0;; ++version) {
        const auto call =
            client.Send({.Url = url, .TimeOut = 0, .SaveTo = *cache.PathForDownload("cards.kelb")});
        RunFramesUntil([&] { return call->IsDone(); });
        cache.Store("cards.kelb", *Hash128::Parse(std::string(32, "0123456789"[version % 10])));
    }
}

TEST(Download, KillsLeaveWholeFilesOnly) {
    TestServer server;
    const std::string content(2 << 20, 'x');
    server.Answer("/cards.kelb", {.Body = content});
    const DownloadCache cache(DataFolder().Path() / "content");
    const auto unfinished = DataFolder().Path() / "content/download-cards.kelb.part";
    for (int i = 0; i < 20; ++i) {
        const pid_t client = fork();
        if (client == 0) LoadForEver(cache, server.Url("/cards.kelb"));
        while (!std::filesystem::exists(unfinished)) usleep(100);
        usleep(i * 300);
        kill(client, SIGKILL);
        waitpid(client, nullptr, 0);
        cache.DeleteUnfinished();
        const auto files = DataFolder().List("content");
        EXPECT_LE(files.size(), 2u) << "a new version and the one that it replaces";
        for (const std::string& file : files)
            EXPECT_TRUE(DataFolder().Read("content/" + file) == content) << file;
    }
}

}  // namespace
