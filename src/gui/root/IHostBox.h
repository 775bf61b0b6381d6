#pragma once

// A box that shows a widget of someone else: hiding the widget hides the box.
struct IHostBox {
    virtual ~IHostBox() = default;
    virtual void HideBox() = 0;  // off the stack, switched off, OnHide
};
