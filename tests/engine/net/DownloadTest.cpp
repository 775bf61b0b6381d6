/*
 * Kills a process in the middle of its downloads, twenty times at different moments, and checks
 * that the cache folder holds complete files. The child process loads and stores versions without
 * end, while the parent runs the server, sends the child its address through a pipe and ends it
 * with SIGKILL.
 */
#include "engine/data/DownloadCache.h"
#include "engine/data/Files.h"
#include "engine/net/Frames.h"
#include "engine/net/Http.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>

using namespace engine;

namespace {

// Downloads one version after the other until the process is killed.
[[noreturn]] void LoadForEver(const DownloadCache& cache, const std::string& url) {
    HttpClient client;
    for (int version = 0;; ++version) {
        const auto call =
            client.Send({.Url = url, .TimeOut = 0, .SaveTo = *cache.PathForDownload("cards.kelb")});
        RunFramesUntil([&] { return call->IsDone(); });
        // The hash is one digit repeated 32 times, so versions 2 and 12 share theirs and the names
        // recur after ten versions.
        cache.Store("cards.kelb", *Hash128::Parse(std::string(32, "0123456789"[version % 10])));
    }
}

TEST(Download, KillsLeaveWholeFilesOnly) {
    const std::string content(2 << 20, 'x');
    const DownloadCache cache(DataFolder().Path() / "content");
    const auto unfinished = DataFolder().Path() / "content/download-cards.kelb.part";
    for (int i = 0; i < 20; ++i) {
        // Forks the client before the server starts its thread. Otherwise the client would inherit locks that
        // nobody releases.
        std::array<int, 2> pipe{};
        ASSERT_EQ(::pipe(pipe.data()), 0);
        const pid_t client = fork();
        if (client == 0) {
            std::array<char, 100> url{};
            // The child blocks here until the parent has a server and writes its address. One byte
            // of the zeroed array is left out of the read, so the text ends with a zero.
            if (::read(pipe[0], url.data(), url.size() - 1) <= 0) ::_exit(1);
            LoadForEver(cache, url.data());
        }
        TestServer server;
        server.Answer("/cards.kelb", {.Body = content});
        const std::string url = server.Url("/cards.kelb");
        EXPECT_EQ(::write(pipe[1], url.data(), url.size()), std::ssize(url));
        while (!std::filesystem::exists(unfinished)) usleep(100);
        // The kill comes 0 to 5.7 milliseconds after the part file is seen, 300 microseconds later
        // in each round.
        usleep(i * 300);
        kill(client, SIGKILL);
        // The folder is looked at after the child is gone, so nothing changes it any more.
        waitpid(client, nullptr, 0);
        for (const int end : pipe) ::close(end);
        // A part file left by the kill would otherwise be listed and fail the comparison of
        // contents.
        cache.DeleteUnfinished();
        const auto files = DataFolder().List("content");
        EXPECT_LE(files.size(), 2u) << "a new version and the one that it replaces";
        for (const std::string& file : files)
            EXPECT_TRUE(DataFolder().Read("content/" + file) == content) << file;
    }
}

}  // namespace
