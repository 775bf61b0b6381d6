/*
 * Times a thousand requests to a test server, handed to HttpClient all at once, against the same
 * number made one by one with libcurl. The client may use a single connection, and all curl
 * requests share one handle, which can keep its connection open. A failed request on either side
 * aborts the program.
 */
#include "engine/net/Http.h"

#include "engine/core/Completions.h"
#include "support/Measure.h"
#include "support/TestServer.h"

#include <curl/curl.h>

#include <chrono>
#include <cstdlib>
#include <string>
#include <thread>

namespace {

constexpr int requests = 1000;

// A return value other than the size received would make libcurl stop the transfer with an error.
size_t Append(char* text, size_t size, size_t count, void* body) {
    static_cast<std::string*>(body)->append(text, size * count);
    return size * count;
}

void AskWithCurl(CURL* handle, const std::string& url) {
    for (int i = 0; i < requests; ++i) {
        std::string body;
        curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Append);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &body);
        if (curl_easy_perform(handle) != CURLE_OK) std::abort();
    }
}

void AskWithClient(engine::HttpClient& client, const std::string& url) {
    int done = 0;
    for (int i = 0; i < requests; ++i)
        client.Send({.Url = url}, [&done](engine::HttpReply& reply) {
            if (!reply.IsSuccess()) std::abort();
            ++done;
        });
    // The callbacks hold a reference to the local counter, so the function may not return before
    // the last of them has run.
    while (done < requests) {
        engine::Completions::BeginFrame();
        engine::Completions::Run();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

const bench::Measurement Queued("http", [] {
    const TestServer server;
    const std::string url = server.Url("/page");
    engine::HttpClient client;
    engine::HttpSettings settings;
    settings.MaxConnections = 1;
    client.Configure(settings);
    CURL* handle = curl_easy_init();
    bench::PrintRatio(
        "http: a thousand requests queued over one kept connection, in times of libcurl",
        [&] { AskWithClient(client, url); }, [&] { AskWithCurl(handle, url); }, {.Goal = 1.3});
    curl_easy_cleanup(handle);
});

}  // namespace
