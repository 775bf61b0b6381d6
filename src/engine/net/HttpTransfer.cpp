/*
 * Turns a request into a configured libcurl handle, gathers what arrives and ends it as a
 * completion. The constructor sets the options; libcurl then calls the static functions, which
 * pass on to the object behind their data pointer, so the object must stay at its address while
 * the handle lives. Headers and body go into the call's reply, or the body into a ".part" file
 * beside the target. Finish() judges the result, renames or removes that file and posts the
 * completion. It moves the request away, so it must come once and last.
 */
#include "engine/net/HttpTransfer.h"

#include "engine/core/Completions.h"
#include "engine/core/Numbers.h"
#include "engine/net/HttpCall.h"
#include "engine/net/HttpClient.h"

#include <curl/curl.h>
#include <openssl/x509_vfy.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstring>
#include <limits>
#include <system_error>

namespace engine {
namespace {

// Encodes as HTML forms do: the name "a b" with the value "ü" in UTF-8 gives a+b=%C3%BC.
std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& form) {
    std::string text;
    const auto encode = [&text](const std::string& value) {
        constexpr std::string_view digits = "0123456789ABCDEF";
        // The letters are unsigned so that 0xC3 splits into the indexes 12 and 3; a negative char
        // would index outside the digits.
        for (const unsigned char letter : value) {
            // The zero byte is ruled out first because strchr also finds the end of its text,
            // which would let a zero through unescaped.
            if (std::isalnum(letter) || (letter && std::strchr("-_.*", letter)))
                text += static_cast<char>(letter);
            else if (letter == ' ')
                text += '+';
            else
                text.append({'%', digits[letter >> 4], digits[letter & 15]});
        }
    };
    for (const auto& [name, value] : form) {
        if (!text.empty()) text += '&';
        encode(name);
        text += '=';
        encode(value);
    }
    return text;
}

bool IsOnThisMachine(const std::string& url) {
    const size_t scheme = url.find("://");
    if (scheme == std::string::npos) return false;
    // Without a path the end is npos; the difference is then still huge, and substr cuts it to the
    // rest of the text.
    const std::string host = url.substr(scheme + 3, url.find_first_of("/?#", scheme + 3) - scheme - 3);
    return host.starts_with("127.") || host.starts_with("localhost") || host.starts_with("[::1]");
}

// The library takes no more milliseconds than an int holds.
long Milliseconds(double seconds) {
    // A positive time gives at least 1, since 0 would lift the limit on the whole request: 0.0002
    // seconds become 1 and not 0.
    return seconds > 0 ? static_cast<long>(std::clamp(seconds * 1000, 1.0, 2e9)) : 0;
}

// The name lies in the target's own directory, so the later rename needs no copy: "a.zip" is
// written as "a.zip.part".
std::filesystem::path Unfinished(std::filesystem::path file) { return file += ".part"; }

// Call it right after the file was written to or closed: it reads errno.
bool LacksRoom(const std::ofstream& file) { return !file && (errno == ENOSPC || errno == EDQUOT); }

}  // namespace

// SetConnection() must run before SetContent(): both may add to the header list, and SetContent()
// hands the list to libcurl at its end.
HttpTransfer::HttpTransfer(HttpRequest request, const HttpSettings& settings, std::shared_ptr<HttpCall> call)
    : _request(std::move(request)), _call(std::move(call)), _handle(curl_easy_init()) {
    SetConnection(settings);
    SetTimes(settings);
    SetContent();
    SetCallbacks();
}

// The handle goes first because it still refers to the header list, the form and this object. A
// file that is open here belongs to a transfer that ended without Finish(), so its unfinished part
// is deleted.
HttpTransfer::~HttpTransfer() {
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_headers);
    if (_file.is_open()) DropFile();
}

bool HttpTransfer::IsCancelled() const { return _call->IsCancelled(); }

void HttpTransfer::SetConnection(const HttpSettings& settings) {
    curl_easy_setopt(_handle, CURLOPT_URL, _request.Url.c_str());
    static_assert(sizeof _reason >= CURL_ERROR_SIZE);
    // libcurl writes into this buffer while the transfer runs, so it is a member and lives as long
    // as the handle.
    curl_easy_setopt(_handle, CURLOPT_ERRORBUFFER, _reason.data());
    // Without this, libcurl would resolve "/../" and "/./" in the path, and the address would no
    // longer match its signature.
    curl_easy_setopt(_handle, CURLOPT_PATH_AS_IS, 1L);
    curl_easy_setopt(_handle, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    // Reaches a server on this machine without a proxy, even if environment variables name a proxy.
    if (IsOnThisMachine(_request.Url)) curl_easy_setopt(_handle, CURLOPT_PROXY, "");

    // A redirect must not lead from https to http.
    const bool secure = _request.Url.starts_with("https:");
    // Other schemes that libcurl knows, such as file:, fail with this.
    curl_easy_setopt(_handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(_handle, CURLOPT_REDIR_PROTOCOLS_STR, secure ? "https" : "http,https");
    curl_easy_setopt(_handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(_handle, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(_handle, CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(_handle, CURLOPT_SSL_VERIFYHOST, 2L);
    if (!settings.CaFile.empty()) curl_easy_setopt(_handle, CURLOPT_CAINFO, settings.CaFile.c_str());

    // The option closes the connection at this end after the reply, and the header tells the
    // server to do the same.
    if (!_request.KeepAlive.value_or(settings.KeepAlive)) {
        curl_easy_setopt(_handle, CURLOPT_FORBID_REUSE, 1L);
        _headers = curl_slist_append(_headers, "Connection: close");
    }
}

void HttpTransfer::SetTimes(const HttpSettings& settings) {
    // Keeps libcurl from using signals for its time-outs, which do not suit a program with several
    // threads.
    curl_easy_setopt(_handle, CURLOPT_NOSIGNAL, 1L);
    // Ending a request must not wait for a name look-up that hangs: that would hold up all other requests.
    curl_easy_setopt(_handle, CURLOPT_QUICK_EXIT, 1L);
    // The library takes whole seconds here: 19.9 becomes 19, and 0.5 is raised to 1.
    curl_easy_setopt(_handle, CURLOPT_MAXAGE_CONN, std::max(1L, static_cast<long>(settings.IdleTime)));
    curl_easy_setopt(_handle, CURLOPT_CONNECTTIMEOUT_MS,
                     Milliseconds(_request.ConnectTimeOut.value_or(settings.ConnectTimeOut)));
    const long whole = Milliseconds(_request.TimeOut.value_or(settings.TimeOut));
    curl_easy_setopt(_handle, CURLOPT_TIMEOUT_MS, whole);
    if (whole > 0) return;
    // Less than 1 byte a second over this time ends the request with the same result code as the
    // limit above, so FailWith() treats both alike.
    curl_easy_setopt(_handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(_handle, CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(settings.TimeOut)));
}

void HttpTransfer::SetContent() {
    if (!_request.UserName.empty()) {
        curl_easy_setopt(_handle, CURLOPT_HTTPAUTH, CURLAUTH_BASIC);
        curl_easy_setopt(_handle, CURLOPT_USERNAME, _request.UserName.c_str());
        curl_easy_setopt(_handle, CURLOPT_PASSWORD, _request.Password.c_str());
    }
    if (_request.Method == HttpMethod::Post) {
        _form = EncodeForm(_request.Form);
        // libcurl keeps the pointer and copies nothing, so _form must not change while the handle
        // lives. Setting the fields also makes the request a POST; with the size given, an empty
        // form is sent as a body of 0 bytes.
        curl_easy_setopt(_handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_form.size()));
        curl_easy_setopt(_handle, CURLOPT_POSTFIELDS, _form.c_str());
        // Without this empty header, a large form waits a second for the server's permission.
        _headers = curl_slist_append(_headers, "Expect:");
    }
    curl_easy_setopt(_handle, CURLOPT_HTTPHEADER, _headers);
    // A reply that announces too long a body ends before the first byte of the body.
    constexpr uint64_t largest = std::numeric_limits<curl_off_t>::max();
    // The cut to the largest curl_off_t keeps a huge MostBytes from turning negative. A body of
    // unannounced length is measured by ReadBody() as it arrives.
    curl_easy_setopt(_handle, CURLOPT_MAXFILESIZE_LARGE,
                     static_cast<curl_off_t>(std::min(_request.MostBytes, largest)));
}

void HttpTransfer::SetCallbacks() {
    curl_easy_setopt(_handle, CURLOPT_HEADERFUNCTION, OnHeader);
    curl_easy_setopt(_handle, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(_handle, CURLOPT_WRITEFUNCTION, OnBody);
    curl_easy_setopt(_handle, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(_handle, CURLOPT_PREREQFUNCTION, OnBeforeSend);
    curl_easy_setopt(_handle, CURLOPT_PREREQDATA, this);
    curl_easy_setopt(_handle, CURLOPT_XFERINFOFUNCTION, OnProgress);
    curl_easy_setopt(_handle, CURLOPT_XFERINFODATA, this);
    // libcurl calls the progress function only when this is 0.
    curl_easy_setopt(_handle, CURLOPT_NOPROGRESS, 0L);
}

// libcurl takes a returned count other than the one it passed as an error, so the full count goes
// back even for lines that are not kept.
size_t HttpTransfer::OnHeader(char* text, size_t size, size_t count, void* transfer) {
    static_cast<HttpTransfer*>(transfer)->ReadHeader({text, size * count});
    return size * count;
}

// Returning 0 for a part that has bytes makes libcurl stop the transfer with a write error.
size_t HttpTransfer::OnBody(char* text, size_t size, size_t count, void* transfer) {
    return static_cast<HttpTransfer*>(transfer)->ReadBody({text, size * count}) ? size * count : 0;
}

int HttpTransfer::OnBeforeSend(void* transfer, char*, char*, int, int) {
    return static_cast<HttpTransfer*>(transfer)->MaySend() ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}

// The total is 0 as long as the length is unknown; the progress then keeps its last value. With 50
// of 200 bytes it becomes 0.25.
int HttpTransfer::OnProgress(void* transfer, int64_t total, int64_t now, int64_t, int64_t) {
    if (total > 0)
        static_cast<HttpTransfer*>(transfer)->_call->_progress =
            static_cast<float>(static_cast<double>(now) / static_cast<double>(total));
    // Another value would abort the transfer.
    return 0;
}

void HttpTransfer::ReadHeader(std::string_view line) {
    HttpReply& reply = _call->_reply;
    line = TrimText(line);
    if (line.starts_with("HTTP/")) {
        // After a redirect, the headers of the next reply replace these.
        reply.Headers.clear();
        // In "HTTP/1.1 404 Not Found" the spaces are at 8 and 12, which leaves "Not Found". A line
        // that ends after the number gives an empty reason.
        const size_t status = line.find(' ');
        const size_t reason = status == std::string_view::npos ? status : line.find(' ', status + 1);
        reply.Reason = reason == std::string_view::npos ? std::string_view() : line.substr(reason + 1);
        return;
    }
    // The first colon splits the line, so a value may hold colons itself. The blank line that ends
    // the headers has none and is passed over.
    const size_t colon = line.find(':');
    if (colon != std::string_view::npos)
        reply.Headers.emplace_back(line.substr(0, colon), TrimText(line.substr(colon + 1)));
}

// Asks libcurl for the status because the reply's own is set only in Finish(). The body of an
// error status stays in memory even when SaveTo is set, so an error page does not end up in the
// file.
bool HttpTransfer::IsSaved() const {
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    return !_request.SaveTo.empty() && status >= 200 && status <= 299;
}

bool HttpTransfer::ReadBody(std::string_view part) {
    const bool isSaved = IsSaved();
    // Counted before anything is stored, so the part that crosses the limit is dropped whole: with
    // a limit of 10 and 8 bytes kept, a part of 4 makes 12 and ends the transfer.
    _bodyBytes += part.size();
    _isTooLong =
        _bodyBytes > (isSaved ? _request.MostBytes : std::min(_request.MostBytes, HttpRequest::MostInMemory));
    // libcurl reports just a write error for this; the flag lets FailWith() name the real cause.
    if (_isTooLong) return false;
    if (!isSaved) {
        _call->_reply.Body.append(part);
        return true;
    }
    // Opened with the first part of the body. If opening fails, the write fails too, and the
    // result below stops the transfer.
    if (!_file.is_open()) OpenFile();
    _file.write(part.data(), static_cast<std::streamsize>(part.size()));
    _lacksRoom = LacksRoom(_file);
    return static_cast<bool>(_file);
}

// The library sends again by itself when a kept connection breaks before the reply. A redirect is no
// repetition.
bool HttpTransfer::MaySend() {
    // The count starts at -1, so the first sending sees 0 > -1 and may go. After a redirect, 1 > 0
    // may go as well; a second sending at 1 is a repetition, and is refused for a POST or with
    // SendOnce.
    long redirects = 0;
    curl_easy_getinfo(_handle, CURLINFO_REDIRECT_COUNT, &redirects);
    const bool repeated = redirects <= _sentAfterRedirects;
    _sentAfterRedirects = redirects;
    return !repeated || !(_request.SendOnce || _request.Method == HttpMethod::Post);
}

void HttpTransfer::OpenFile() { _file.open(Unfinished(_request.SaveTo), std::ios::binary | std::ios::trunc); }

void HttpTransfer::CloseFile() {
    // A successful reply without a body has not opened the file yet; it still gets its empty file.
    if (!_file.is_open()) OpenFile();
    // Closing writes out what is still buffered, so a full disk may show only here.
    _file.close();
    _lacksRoom = LacksRoom(_file);
    if (!_file) throw std::system_error(errno, std::generic_category(), _request.SaveTo.string());
    // Comes after the close so that the final name stands for a complete file. A failure throws a
    // filesystem_error, which Finish() catches as a system_error.
    std::filesystem::rename(Unfinished(_request.SaveTo), _request.SaveTo);
}

void HttpTransfer::DropFile() {
    if (_request.SaveTo.empty()) return;
    _file.close();
    std::error_code ignored;
    // Takes an error code instead of throwing, since the destructor calls this too.
    std::filesystem::remove(Unfinished(_request.SaveTo), ignored);
}

void HttpTransfer::Finish(int result) {
    HttpReply& reply = _call->_reply;
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    if (result == CURLE_OK) {
        reply.Outcome = HttpOutcome::Replied;
        reply.Status = static_cast<int>(status);
        try {
            // The file must have its final name before the completion is posted. A failure here
            // turns an answered request into a failed one.
            if (IsSaved()) CloseFile();
        } catch (const std::system_error& fault) {
            _call->_fault = std::current_exception();
            // Drops status, headers and the Replied outcome; a fresh reply is Failed by default.
            reply = {};
            reply.Error = fault.what();
        }
    } else {
        FailWith(result);
    }
    // Stands after FailWith(), whose general text it replaces.
    if (_lacksRoom) reply.Error = "There is no room left on this device.";
    if (!reply.HasReply()) DropFile();
    // Moves the request away, so DropFile(), which needs SaveTo, has to come before.
    Completions::Post([call = _call, request = std::move(_request)] { HttpCall::Arrive(call, request); },
                      _call->_askedIn);
}

void HttpTransfer::FailWith(int result) {
    HttpReply& reply = _call->_reply;
    // Headers and body that arrived before the failure are discarded with the old reply.
    reply = {};
    // For a certificate error libcurl's own text says more than the general one for the code; it
    // may be empty, and then the general one serves.
    const bool isTold = result == CURLE_PEER_FAILED_VERIFICATION && _reason[0] != '\0';
    reply.Error = isTold ? _reason.data() : curl_easy_strerror(static_cast<CURLcode>(result));
    long verdict = X509_V_OK;
    if (result == CURLE_PEER_FAILED_VERIFICATION)
        curl_easy_getinfo(_handle, CURLINFO_SSL_VERIFYRESULT, &verdict);
    reply.IsDateWrong = verdict == X509_V_ERR_CERT_NOT_YET_VALID || verdict == X509_V_ERR_CERT_HAS_EXPIRED;
    if (result == CURLE_OPERATION_TIMEDOUT) {
        // This time stays 0 until the request is about to be sent, so a time-out in the name
        // look-up, the connecting or the TLS handshake counts as ConnectTimeOut.
        curl_off_t sentAfter = 0;
        curl_easy_getinfo(_handle, CURLINFO_PRETRANSFER_TIME_T, &sentAfter);
        reply.Outcome = sentAfter == 0 ? HttpOutcome::ConnectTimeOut : HttpOutcome::TimeOut;
        reply.Error = sentAfter == 0 ? "No connection in time" : "No reply in time";
    } else if (_isTooLong || result == CURLE_FILESIZE_EXCEEDED) {
        reply.Error = "The reply is too long";
    } else if (result == CURLE_ABORTED_BY_CALLBACK) {
        // This code comes from a repetition that MaySend() refused; the worker also ends cancelled
        // calls with it.
        reply.Error = "The connection was lost before the reply";
    }
}

}  // namespace engine
