// What has changed and was not seen.
#include "battle/told/Teller.h"

void Teller::Compare() { _known = _battle.Now(); }
