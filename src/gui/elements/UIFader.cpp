/*
 * Runs one opacity fade at a time on a canvas group or, without one, on a graphic. Fade decides
 * whether to begin a new fade, to jump to the end or to let the current one go on; Start stores
 * the new fade and OnFrame counts it down. OnDisabled brings a running fade to its target at once,
 * so its callback isn't lost when the object is switched off midway.
 */
#include "gui/elements/UIFader.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

AUTHORED(UIFader, GUIElement, Curve, SetOpacity, UpdateOpacity, DoCallback);

void UIFader::DoAwake() {
    _group = Host().Get<engine::CanvasGroup>();
    if (!_group) _image = Host().Get<engine::Graphic>();
    _opacity = _group ? _group->Alpha() : _image ? _image->Alpha() : 1;
    // An inactive object counts as invisible, so a fade that is given no start opacity begins at
    // 0, whatever alpha was authored.
    if (!Host().IsActive()) _opacity = 0;
    SetOn(false);
}

void UIFader::Show(float opacity) {
    _opacity = opacity;
    if (_group)
        _group->SetAlpha(opacity);
    else if (_image)
        _image->SetAlpha(opacity);
}

void UIFader::UpdateOpacity(float opacity) {
    engine::LogInfo(fmt::format("OPA: {}", opacity));
    Show(opacity);
}

void UIFader::SetOpacity(float opacity) {
    // Cleared before anything is switched off, so that an OnDisabled caused by the lines below
    // returns at once and doesn't show the old target.
    _tweenRunning = false;
    _tweenTotalTimer = 0;
    SetOn(false);
    Show(opacity);
    Host().SetActive(opacity > 0);
}

void UIFader::Fade(float delay, float length, float endOpacity, bool interrupt, Callback callback) {
    Fade(delay, length, _opacity, endOpacity, interrupt, std::move(callback));
}

void UIFader::Fade(float delay, float length, float startOpacity, float endOpacity, bool interrupt,
                   Callback callback) {
    const bool isThere = !_tweenRunning && _opacity == endOpacity && Host().IsActive() == (endOpacity > 0);
    // At rest at the target, even `interrupt` starts no fade; only the new callback runs.
    if (interrupt && isThere) {
        if (callback) callback();
        return;
    }
    // While a fade runs, its target counts, not the current opacity.
    const bool goesThere = _tweenRunning ? _targetOpacity == endOpacity : isThere;
    const bool starts = interrupt || (startOpacity != endOpacity && !goesThere);
    if (starts && length > 0) {
        Start(delay, length, startOpacity, endOpacity, std::move(callback));
        return;
    }
    if (starts) SetOpacity(endOpacity);
    if (!_tweenRunning) DoCallback();  // calls the callback of a fade that SetOpacity has ended
    if (callback) callback();
}

void UIFader::Start(float delay, float length, float from, float to, Callback callback) {
    _tweenRunning = true;
    _tweenDuration = length;
    _tweenTotalTimer = delay + length;
    _startOpacity = from;
    _targetOpacity = to;
    _callback = std::move(callback);
    Show(from);
    Host().SetActive(true);
    SetOn(true);
}

void UIFader::OnFrame() {
    if (!_tweenRunning) return;
    _tweenTotalTimer -= engine::Clock::UnscaledDelta();
    // The timer starts at delay + length, so the start opacity stays until the delay is over. With
    // length 2 and 0.5 seconds left, the curve is read at 0.25; if it gives 0.25 there, a fade
    // from 1 to 0 shows 0.25.
    if (_tweenTotalTimer <= _tweenDuration) {
        const float weight = std::clamp(Curve.At(std::max(_tweenTotalTimer, 0.f) / _tweenDuration), 0.f, 1.f);
        Show(_targetOpacity + (_startOpacity - _targetOpacity) * weight);
    }
    if (_tweenTotalTimer > 0) return;
    Show(_targetOpacity);
    End();
    Host().SetActive(_opacity > 0);
    // Comes last, so that the callback may start another fade without End or SetActive undoing it.
    DoCallback();
}

void UIFader::End() {
    _tweenRunning = false;
    _tweenTotalTimer = 0;
    SetOn(false);
}

void UIFader::OnDisabled() {
    if (!_tweenRunning) return;
    Show(_targetOpacity);
    End();
    DoCallback();
}

void UIFader::DoCallback() {
    // The member is emptied before the call, so a callback runs only once and may store a
    // successor through Fade.
    if (const Callback callback = std::exchange(_callback, nullptr)) callback();
}
