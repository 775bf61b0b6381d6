#pragma once
#include "engine/net/HttpRequest.h"

#include <array>
#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>

struct curl_slist;

namespace engine {

class HttpCall;
struct HttpSettings;

// One request as libcurl runs it, from its options to its result.
class HttpTransfer {
  public:
    HttpTransfer(HttpRequest request, const HttpSettings& settings, std::shared_ptr<HttpCall> call);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    void* Handle() const { return _handle; }
    bool IsCancelled() const;
    // Fills in the reply and posts the completion.
    void Finish(int result);

  private:
    void SetConnection(const HttpSettings& settings);
    void SetTimes(const HttpSettings& settings);
    void SetContent();
    void SetCallbacks();

    void ReadHeader(std::string_view line);
    bool ReadBody(std::string_view part);
    bool MaySend();
    bool IsSaved() const;
    void OpenFile();
    void CloseFile();
    void DropFile();
    void FailWith(int result);

    static size_t OnHeader(char* text, size_t size, size_t count, void* transfer);
    static size_t OnBody(char* text, size_t size, size_t count, void* transfer);
    static int OnBeforeSend(void* transfer, char*, char*, int, int);
    static int OnProgress(void* transfer, int64_t total, int64_t now, int64_t, int64_t);

    HttpRequest _request;
    std::shared_ptr<HttpCall> _call;
    void* _handle = nullptr;
    std::array<char, 256> _reason{};  // libcurl's text for an error: says what is wrong with a certificate
    curl_slist* _headers = nullptr;
    std::string _form{};
    std::ofstream _file{};
    uint64_t _bodyBytes = 0;
    bool _isTooLong = false;
    bool _lacksRoom = false;  // the device has no room left for the file
    long _sentAfterRedirects = -1;
};

}  // namespace engine
