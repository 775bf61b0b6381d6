#include "net/package/NetRollback.h"

namespace {

NetRollback noRecord;
NetRollback* record = &noRecord;

}  // namespace

NetRollback& NetRollback::Instance() { return *record; }
void NetRollback::Use(NetRollback* used) { record = used ? used : &noRecord; }

uint32_t NetRollback::NewEdition() {
    static uint32_t last = 0;
    return ++last;
}
