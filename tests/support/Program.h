#pragma once
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

// A program that runs beside the test, which talks with it over its standard input and output.
class Program {
  public:
    Program(std::vector<std::string> command, const std::string& log = "/dev/null") {
        std::array<int, 2> in{}, out{};
        if (::pipe(in.data()) != 0 || ::pipe(out.data()) != 0) throw std::runtime_error("no pipe");
        std::vector<char*> arguments;
        for (std::string& word : command) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        _process = ::fork();
        if (_process == 0) {
            // Takes no locks from here on: another thread may have held one at the fork, such as that of the
            // memory allocator.
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);  // ends it with the test
            ::dup2(in[0], STDIN_FILENO);
            ::dup2(out[1], STDOUT_FILENO);
            for (const int end : {in[0], in[1], out[0], out[1]}) ::close(end);
            const int told = ::open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0666);
            if (told < 0 || ::dup2(told, STDERR_FILENO) < 0) ::_exit(126);
            ::close(told);
            ::execv(arguments[0], arguments.data());
            ::_exit(127);
        }
        ::close(in[0]);
        ::close(out[1]);
        _in = ::fdopen(in[1], "w");
        _out = ::fdopen(out[0], "r");
    }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program() {
        if (_process > 0) End(SIGTERM);
        std::fclose(_in);
        std::fclose(_out);
    }

    void Write(const std::string& line) {
        std::fputs((line + "\n").c_str(), _in);
        std::fflush(_in);
    }
    // Waits for a line; empty once the program has ended.
    std::string ReadLine() {
        std::string line;
        for (int letter = std::fgetc(_out); letter != EOF && letter != '\n'; letter = std::fgetc(_out))
            line += static_cast<char>(letter);
        return line;
    }
    pid_t Process() const { return _process; }
    // Sends the signal, if there is one, and waits for the end of the program. Returns its exit status, or -1
    // if a signal has ended it, as in a crash.
    int End(int signal = 0) {
        if (signal) ::kill(_process, signal);
        int status = 0;
        ::waitpid(std::exchange(_process, -1), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

  private:
    pid_t _process = -1;
    std::FILE* _in = nullptr;
    std::FILE* _out = nullptr;
};

// Where a game server answers, such as "http://127.1.2.3:40000".
struct ServerUrls {
    std::string Game{}, Content{}, Frames{};

    // Waits until the server is ready. If it ends before that, the test fails with the text of the server's
    // log.
    static ServerUrls Of(Program& server, const std::string& log) {
        ServerUrls urls;
        std::istringstream ready(server.ReadLine());
        std::string word;
        ready >> word >> urls.Game >> urls.Content >> urls.Frames;
        if (!urls.Content.empty()) return urls;
        std::ifstream said(log);
        throw std::runtime_error("no game server: " + std::string(std::istreambuf_iterator(said), {}));
    }
    // The port in an address. Before the server's first start it is "0", which stands for any free port.
    static std::string PortOf(const std::string& url) {
        return url.empty() ? "0" : url.substr(url.rfind(':') + 1);
    }
};

// A new address of this machine for each server that a test starts. Test programs that run at the same time
// use different addresses.
inline std::string OwnAddress() {
    static int count = 0;
    const int process = ::getpid();
    return "127." + std::to_string(1 + process % 250) + "." + std::to_string(process / 250 % 250) + "." +
           std::to_string(1 + count++ % 250);
}
