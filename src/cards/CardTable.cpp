/*
 * Holds the static hand events, one set shared by the whole program.
 */
#include "cards/CardTable.h"

engine::Event<const CardTable::CardPointer&> CardTable::PlayerHandCardAdded;
engine::Event<const CardTable::CardPointer&> CardTable::PlayerHandCardRemoved;
engine::Event<const CardTable::CardPointer&> CardTable::PlayerHandCardUpdated;
