#include "net/boxes/NetBoxes.h"

namespace {

NetBoxes noBoxes;
NetBoxes* boxes = &noBoxes;
NetRollback noRecord;
NetRollback* record = &noRecord;

}  // namespace

NetBoxes& NetBoxes::Instance() { return *boxes; }
void NetBoxes::Use(NetBoxes* used) { boxes = used ? used : &noBoxes; }
uint32_t NetRollback::NewEdition() {
    static uint32_t last = 0;
    return ++last;
}

NetRollback& NetRollback::Instance() { return *record; }
void NetRollback::Use(NetRollback* used) { record = used ? used : &noRecord; }
