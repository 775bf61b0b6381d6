/*
 * Holds the boxes in use; null brings back ones that show nothing.
 */
#include "net/boxes/NetBoxes.h"

namespace {

NetBoxes noBoxes;
NetBoxes* boxes = &noBoxes;

}  // namespace

NetBoxes& NetBoxes::Instance() { return *boxes; }
void NetBoxes::Use(NetBoxes* used) { boxes = used ? used : &noBoxes; }
