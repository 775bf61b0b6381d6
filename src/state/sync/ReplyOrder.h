#pragma once
#include <cstdint>
#include <string>

class VanePackage;

// Finds replies that come too late: a newer reply with the same data has been read before. Each kind of data
// that comes in whole replies has a ReplyOrder of its own.
class ReplyOrder {
  public:
    // Call it once for each reply with these data.
    bool WasOvertaken(const VanePackage& reply);
    // The server's time at which it wrote the newest reply; 0: none has come.
    int64_t LastWritten() const { return _last.Written; }

  private:
    struct Times {
        int64_t Written = 0;         // by the server's clock
        double Asked = 0, Read = 0;  // unscaled seconds of this device
    };
    Times _last{};
    std::string _session{};  // the session in which the newest reply came
};
