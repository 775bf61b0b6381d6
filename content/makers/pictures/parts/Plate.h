#pragma once

#include "common/Canvas.h"

class Shapes;
class Words;

// A part of the interface while it is made. Lengths in its description are pixels of the finished part.
struct Piece {
    art::Canvas Paint{};
    const Shapes& Silhouettes;
    // Painted larger and shrunk at the end, which keeps edges clean.
    float Scale = 2;
    // What a state of a button changes: brightness, colour, and whether it is pushed in.
    float Tone = 1;
    float Faded = 0;
    bool Pushed = false;
};

// One layer of metal, wood, leather or paper: a form with a rounded edge, lit from the top left.
void PaintPlate(Piece& piece, const Words& words);
// A colour that fades out towards one side, or from the middle towards all sides.
void PaintFade(Piece& piece, const Words& words);
