// The server's program: its ports, its certificate and its WebSocket.
#include "base/Json.h"
#include "base/Secrets.h"
#include "support/OwnFolder.h"
#include "support/Program.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/socket.h>

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

namespace {

const std::string Address = OwnAddress();

// libcurl's write callback. It appends, so a string handed to several requests collects all their
// bodies. It has to return the number of bytes it was given; a smaller number would make curl
// abort the transfer with a write error. The unnamed parameter is the size of one element, which
// curl always passes as 1.
std::size_t Append(char* data, std::size_t, std::size_t size, void* text) {
    static_cast<std::string*>(text)->append(data, size);
    return size;
}

// Each test gets a real server process with a data folder of its own. Start can be called again
// after the test has ended the process, and refreshes the server's handle and the URLs together.
class Ports : public testing::Test {
  protected:
    // The bundle has to be in the folder before the server starts. The temporary stream is closed
    // at the end of its statement, so the file is complete by then.
    Ports() {
        std::ofstream(Folder / "cards.kelb") << "a bundle";
        Start();
    }
    // Every test thus also checks that its last server ends cleanly on SIGTERM. A test that ends
    // the server itself has to start another one before it returns.
    ~Ports() override { EXPECT_EQ(Server->End(SIGTERM), 0); }
    // `files`: how many files the server may have open.
    void Start(int files = 1000, const std::string& more = {}) {
        // The shell sets the limit of open files for itself and is then replaced by the server
        // through exec. So the limit applies to the server but not to the test, and the process
        // number stays the same, which Memory and the signals rely on. The first argument after
        // the script becomes $0, the program to run, and the rest becomes $@. `more` is pasted
        // into the script after them, so it arrives as a further argument, or as none if it is
        // empty.
        const std::string log = Folder / "server.log";
        Server.emplace(
            std::vector<std::string>{"/bin/sh", "-c",
                                     "ulimit -n " + std::to_string(files) + R"(; exec "$0" "$@" )" + more,
                                     LOCALSERVER, "--address", Address, "--port", "0", "--content-port", "0",
                                     "--frame-port", "0", "--data", Folder, "--bundles", Folder},
            log);
        // With port 0 the system picks free ports, which differ from start to start, so old URLs
        // are of no use after a restart.
        Urls = ServerUrls::Of(*Server, log);
    }

    // Fetches a URL and appends the reply to `body`; a `post` that is not empty turns the request
    // into a POST. The result tells only how the transfer went: a reply with an HTTP error status
    // still gives CURLE_OK, so tests that care have to look into the body.
    CURLcode Get(const std::string& url, std::string& body, const std::string& post = {}) {
        CURL* curl = ::curl_easy_init();
        ::curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
        ::curl_easy_setopt(curl, CURLOPT_CAINFO, (Folder / "certificate.pem").c_str());
        ::curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Append);
        ::curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);
        // The word that the control pages ask for is read from the folder for each request, so it
        // fits the server that runs now. It is sent only with a POST.
        std::string word;
        std::getline(std::ifstream(Folder / "control"), word);
        // curl copies neither this list nor the form, so both have to live until the transfer has
        // been performed. The list is made and freed even when it is not sent.
        curl_slist* headers = ::curl_slist_append(nullptr, ("Authorization: Bearer " + word).c_str());
        if (!post.empty()) {
            ::curl_easy_setopt(curl, CURLOPT_POSTFIELDS, post.c_str());
            ::curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
        }
        const CURLcode result = ::curl_easy_perform(curl);
        ::curl_slist_free_all(headers);
        ::curl_easy_cleanup(curl);
        return result;
    }
    // Opens a bare TCP connection to the game's port; the caller has to close it. The system
    // completes such a connection as long as the queue of the listening socket has room, so
    // success does not show that the server has accepted it.
    int Connect() const {
        const int connection = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(Port()), .sin_addr = {}, .sin_zero = {}};
        ::inet_pton(AF_INET, Address.c_str(), &server.sin_addr);
        EXPECT_EQ(::connect(connection, reinterpret_cast<const sockaddr*>(&server), sizeof server), 0);
        return connection;
    }
    // The second number in statm is the memory that is resident, counted in pages. For example,
    // 5000 pages of 4096 bytes are 20,480,000 bytes.
    long Memory() const {  // bytes
        std::ifstream numbers("/proc/" + std::to_string(Server->Process()) + "/statm");
        long all = 0, held = 0;
        numbers >> all >> held;
        return held * ::getpagesize();
    }
    std::uint16_t Port() const { return std::uint16_t(std::stoi(ServerUrls::PortOf(Urls.Game))); }

    // Declared before the server, so that the folder is destroyed after it.
    const OwnFolder Folder{};
    std::optional<Program> Server{};
    ServerUrls Urls{};
};

TEST_F(Ports, ServesTheGameAndItsContent) {
    std::string reply;
    // A request without a session is refused in the body, yet the transfer itself succeeds.
    EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", reply), CURLE_OK);
    EXPECT_NE(reply.find("\"error\":\"SESSION\""), std::string::npos);

    std::string longest;
    EXPECT_EQ(Get(Urls.Game + "/play.php?a=messages&txt=" + std::string(20'000, 'a'), longest), CURLE_OK);

    std::string versions;
    EXPECT_EQ(Get(Urls.Content + "/live/android/versions.json", versions), CURLE_OK);
    EXPECT_NE(versions.find("\"name\":\"cards.kelb\",\"hash128\":\"782d4e71"), std::string::npos) << versions;
    std::string bundle;
    EXPECT_EQ(Get(Urls.Content + "/live/android/cards.kelb", bundle), CURLE_OK);
    EXPECT_EQ(bundle, "a bundle");

    // Sends two HEAD requests over one connection. Each reply has to end with the blank line after
    // its headers. A body sent along with the first, or a connection closed after it, would make
    // one of the rounds fail.
    const int asker = Connect();
    const std::string wish = "HEAD /serverstatus.json HTTP/1.1\r\nHost: a\r\n\r\n";
    std::string heads(4096, ' ');
    for (int i = 0; i < 2; ++i) {
        ::send(asker, wish.data(), wish.size(), MSG_NOSIGNAL);
        // If this fails with -1, the cast below gives the largest size, so the whole buffer is
        // compared. That ends in spaces and fails the check, as an empty reply does.
        const auto size = ::recv(asker, heads.data(), heads.size(), 0);
        EXPECT_TRUE(heads.substr(0, std::size_t(size)).ends_with("\r\n\r\n")) << heads;
    }
    ::close(asker);

    std::string ignored;
    // Both faults are set through the game's port and show at the content's port. A cut bundle
    // ends before its announced length, which curl reports as a partial file. The other
    // certificate does not match the one in the folder, so curl gives up during the handshake.
    EXPECT_EQ(Get(Urls.Game + "/control/bundles", ignored, R"({"page":"cards.kelb","do":"cut"})"), CURLE_OK);
    EXPECT_EQ(Get(Urls.Content + "/live/android/cards.kelb", ignored), CURLE_PARTIAL_FILE);
    EXPECT_EQ(Get(Urls.Game + "/control/certificate", ignored, R"({"trusted":0})"), CURLE_OK);
    EXPECT_EQ(Get(Urls.Content + "/live/android/cards.kelb", ignored), CURLE_PEER_FAILED_VERIFICATION);
}

TEST_F(Ports, ASecondServerForTheSameFolderDoesNotStart) {
    // A log of its own, so that its first line comes from the second server.
    const std::string log = Folder / "log";
    Program second({LOCALSERVER, "--address", OwnAddress(), "--data", Folder}, log);
    EXPECT_EQ(second.ReadLine(), "");
    EXPECT_EQ(second.End(), 1);
    std::string line;
    std::getline(std::ifstream(log), line);
    EXPECT_NE(line.find("--data"), std::string::npos) << line;
    std::string versions;
    // The first server has to be unharmed. Had the second one replaced the certificate in the
    // folder, this request would fail, because Get checks the server against that file.
    EXPECT_EQ(Get(Urls.Content + "/live/android/versions.json", versions), CURLE_OK);
}

TEST_F(Ports, TheCertificateIsValidOnDevicesWithWrongClocks) {
    std::FILE* file = std::fopen((Folder / "certificate.pem").c_str(), "r");
    ASSERT_TRUE(file);
    X509* certificate = ::PEM_read_X509(file, nullptr, nullptr, nullptr);
    std::fclose(file);
    // The moments lie in 2001 and 2096. X509_cmp_time returns 0 on an error, so the strict
    // comparisons also fail for a date that cannot be read.
    for (const std::time_t moment : {std::time_t{1'000'000'000}, std::time_t{4'000'000'000}}) {
        std::time_t clock = moment;
        EXPECT_LT(::X509_cmp_time(::X509_get0_notBefore(certificate), &clock), 0) << moment;
        EXPECT_GT(::X509_cmp_time(::X509_get0_notAfter(certificate), &clock), 0) << moment;
    }
    ::X509_free(certificate);
}

TEST_F(Ports, ADamagedCertificateKeyIsReplaced) {
    EXPECT_EQ(Server->End(SIGTERM), 0);
    // The key is cut to 60 bytes while no server runs. The request at the end succeeds only if the
    // new server's key and the certificate in the folder belong together again.
    std::filesystem::resize_file(Folder / "certificate.key", 60);
    Start();
    std::string bundle;
    EXPECT_EQ(Get(Urls.Content + "/live/android/cards.kelb", bundle), CURLE_OK);
}

TEST_F(Ports, SilentConnectionsKeepNoPlayerOut) {
    EXPECT_EQ(Server->End(SIGTERM), 0);
    // With 100 files the server cannot hold the 300 connections below at once, so it must give up
    // silent ones to answer the ten pings.
    Start(100);
    std::vector<int> crowd;
    for (int i = 0; i < 300; ++i) crowd.push_back(Connect());
    std::string reply;
    for (int i = 0; i < 10; ++i) EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", reply), CURLE_OK);
    for (const int silent : crowd) ::close(silent);
}

TEST_F(Ports, SilentWebSocketsAndUnreadRepliesKeepNoPlayerOut) {
    const std::string talk =
        "GET /anything HTTP/1.1\r\nHost: a\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n";
    std::string asked;
    // 2000 requests of 44 bytes make 88,000 bytes. The test never reads the replies, so they pile
    // up at the server.
    for (int i = 0; i < 2000; ++i) asked += "GET /serverstatus.json HTTP/1.1\r\nHost: a\r\n\r\n";
    // Without --frames the server has no WebSocket except the chat's.
    for (const char* more : {"", "--frames"}) {
        EXPECT_EQ(Server->End(SIGTERM), 0);
        Start(150, more);
        std::vector<int> crowd;
        for (int i = 0; i < 200; ++i) {
            // Half of the 200 connections open a WebSocket and then keep silent; the others leave
            // their replies unread. They are sent without waiting, or the test itself could get
            // stuck once the server stops reading.
            const std::string& said = i % 2 == 0 ? talk : asked;
            crowd.push_back(Connect());
            ::send(crowd.back(), said.data(), said.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        }
        std::string reply;
        for (int i = 0; i < 10; ++i) EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", reply), CURLE_OK);
        for (const int silent : crowd) ::close(silent);
    }
}

TEST_F(Ports, LongRequestsOfStrangersAreRefusedBeforeTheyArrive) {
    // Announces a form of `length` bytes but sends only `sent` of them. Tells whether at least one
    // byte of a reply came; a connection that is closed or reset without one counts as not
    // answered.
    const auto isAnswered = [&](int length, int sent) {
        const int stranger = Connect();
        const std::string form =
            "POST /logError.php HTTP/1.1\r\nHost: a\r\nContent-Length: " + std::to_string(length) +
            "\r\n\r\n" + std::string(std::size_t(sent), 'a');
        ::send(stranger, form.data(), form.size(), MSG_NOSIGNAL);
        char letter = 0;
        const bool isRead = ::recv(stranger, &letter, 1, 0) > 0;
        ::close(stranger);
        return isRead;
    };
    EXPECT_TRUE(isAnswered(100'000, 100'000));
    EXPECT_FALSE(isAnswered(8'000'000, 4)) << "he has to go before he sends it";
}

TEST_F(Ports, UnreadBundlesTakeNoMemory) {
    std::string bundle;
    // The digits of the numbers from 0 to 1,999,999 add up to 12,888,890 bytes. Twenty whole
    // copies would take about 258 MB, far more than the limit below.
    for (int i = 0; i < 2'000'000; ++i) bundle += std::to_string(i);
    std::ofstream(Folder / "music.kelb") << bundle;
    std::string received;
    const std::string url = Urls.Content + "/live/android/music.kelb";
    // One complete download comes before the first measurement, so what the server sets up for
    // serving a bundle is not counted as growth.
    EXPECT_EQ(Get(url, received), CURLE_OK);
    // Compared outside of EXPECT_EQ, which would print the whole bundle on a failure.
    EXPECT_TRUE(received == bundle);
    const long before = Memory();
    std::vector<CURL*> crowd;
    const std::string wish = "GET /music.kelb HTTP/1.1\r\nHost: a\r\n\r\n";
    for (int i = 0; i < 20; ++i) {
        // With CURLOPT_CONNECT_ONLY curl makes the connection and its handshake but sends no
        // request. The test sends that itself and never reads. The handles stay open until the
        // memory has been measured.
        CURL* curl = crowd.emplace_back(::curl_easy_init());
        ::curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
        ::curl_easy_setopt(curl, CURLOPT_CAINFO, (Folder / "certificate.pem").c_str());
        ::curl_easy_setopt(curl, CURLOPT_CONNECT_ONLY, 1L);
        EXPECT_EQ(::curl_easy_perform(curl), CURLE_OK);
        std::size_t sent = 0;
        EXPECT_EQ(::curl_easy_send(curl, wish.data(), wish.size(), &sent), CURLE_OK);
    }
    ::usleep(500'000);
    EXPECT_LT(Memory() - before, 100'000'000) << "each is 13 MB long, and the sanitizers hold some back";
    for (CURL* curl : crowd) ::curl_easy_cleanup(curl);
}

TEST_F(Ports, ChatRepliesThatAreReadLateTakeNoMemoryAndAllArrive) {
    std::string reply;
    EXPECT_EQ(Get(Urls.Game + "/register.php?a=loginService&service=device&devid=phone", reply), CURLE_OK);
    const Json login = Json::Parse(reply);
    const std::string name = "a=updateCredentials&devid=phone&newusername=Ann";
    // A request is signed with the MD5 of its query followed by the session's key. The chat's
    // address below is signed in the same way.
    EXPECT_EQ(Get(Urls.Game + "/register.php?" + name + "&h=" + Md5(name + login["skey"].Text()), reply),
              CURLE_OK);
    const std::string query = "u=" + login["uid"].Text();
    const int chat = Connect();
    const auto send = [&](const std::string& text) { ::send(chat, text.data(), text.size(), MSG_NOSIGNAL); };
    // Packs a text into one WebSocket frame: the byte for a final text frame, the length with the
    // mask bit 128, four bytes of mask key, the text. From 126 bytes on, the length byte is 0xfe
    // and two bytes hold the length, the high one first. The messages of 1000 letters below are
    // 1025 bytes with their JSON, so these two are 4 and 1. Texts of more than 65,535 bytes do not
    // fit.
    const auto tell = [&](const std::string& text) {
        const auto size = text.size();
        const std::string length = size < 126 ? std::string{char(128 + size)}
                                              : std::string{'\xfe', char(size >> 8), char(size & 255)};
        send('\x81' + length + std::string(4, '\0') + text);
    };
    send("GET /chat?" + query + "&h=" + Md5(query + login["skey"].Text()) +
         " HTTP/1.1\r\nHost: chat\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
         "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
    std::string received(1 << 20, ' ');
    // Takes the reply to the handshake. Without it the rest would mean nothing, so the test stops
    // here.
    ASSERT_GT(::recv(chat, received.data(), received.size(), 0), 0);
    tell(R"({"t":"pj"})");
    for (int i = 0; i < 50; ++i) tell(R"({"t":"m","c":"P","tx":")" + std::string(1000, 'a') + "\"}");
    ::usleep(200'000);
    // Measured after the 50 messages are in, so that only the unread replies count as growth.
    // Those come to 20 MB in all, more than the limit allows to be held.
    const long before = Memory();
    for (int i = 0; i < 1000; ++i) tell(R"({"t":"r","c":["P"]})");
    ::usleep(500'000);
    EXPECT_LT(Memory() - before, 12'000'000) << "the sanitizers hold some back";
    // Without a limit, a reply that never comes would block the test forever. After 30 silent
    // seconds recv fails and the loop ends.
    const timeval patience{.tv_sec = 30, .tv_usec = 0};
    ::setsockopt(chat, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    constexpr long Answers = 1000 * 20 * 1000;  // 1000 replies, each with 20 lines of 1000 bytes
    long taken = 0;
    for (long size = 1; size > 0 && taken < Answers; taken += size)
        size = ::recv(chat, received.data(), received.size(), 0);
    EXPECT_GE(taken, Answers);
    ::close(chat);
}

TEST_F(Ports, RefusesConnectionsForAWhile) {
    std::string ignored;
    EXPECT_EQ(Get(Urls.Game + "/control/fault", ignored, R"({"do":"refuse","seconds":2})"), CURLE_OK);
    // The first request after the order still gets a connection, which closes without a reply; the
    // next finds nobody listening.
    EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", ignored), CURLE_GOT_NOTHING);
    EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", ignored), CURLE_COULDNT_CONNECT);
    CURLcode result = CURLE_COULDNT_CONNECT;
    // Waits up to 30 seconds for a refusal of 2, so a slow machine does not fail the test.
    for (int i = 0; i < 300 && result == CURLE_COULDNT_CONNECT; ++i) {
        ::usleep(100'000);
        result = Get(Urls.Game + "/play.php?a=ping", ignored);
    }
    EXPECT_EQ(result, CURLE_OK);

    // While it refuses connections, the server can still be ended at once.
    EXPECT_EQ(Get(Urls.Game + "/control/fault", ignored, R"({"do":"refuse","seconds":100000})"), CURLE_OK);
    // Shows that the long refusal has begun. The destructor then checks that SIGTERM still ends
    // the server with 0.
    EXPECT_EQ(Get(Urls.Game + "/play.php?a=ping", ignored), CURLE_GOT_NOTHING);
}

}  // namespace
