#pragma once
#include "battle/board/PostAction.h"

// Cards of the catalogue come into play without being played by a hero.
class PostActionAddStandardCards : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};
