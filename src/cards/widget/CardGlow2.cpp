#include "cards/widget/CardGlow2.h"

#include "engine/authored/Registry.h"

AUTHORED(CardGlow2, Component, MoveDirection, Duration, MoveSpeed, RotationSpeed, ScaleCurve, AlphaCurve);

void CardGlow2::Init() {}
