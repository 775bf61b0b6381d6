/*
 * Hands out the default view again after `Use(nullptr)`.
 */
#include "state/upward/GameView.h"

namespace {

GameView nothing;
GameView* used = &nothing;

}  // namespace

GameView& GameView::Instance() { return *used; }
void GameView::Use(GameView* view) { used = view ? view : &nothing; }
