/*
 * Hands out edition numbers from one shared counter, beginning at 1.
 */
#include "net/package/NetRollback.h"

uint32_t NetRollback::NewEdition() {
    static uint32_t last = 0;
    return ++last;
}
