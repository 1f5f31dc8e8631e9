-- Loads a scene of the builder editor and connects it to Lua tables: named nodes become fields of the tables, and
-- callbacks call their methods. `controllers` contains a table for each controller name that is set in the editor.

return function(file, owner, controllers)
    local proxy = cc.CCBProxy:create()
    local reader = proxy:createCCBReader()
    local root = reader:load(file)
    if not root then return end

    local function call(object, name, ...)
        local method = object[name] or error(file .. ' calls the function ' .. name .. ', which is missing')
        method(object, ...)
    end
    local function connect(object, outletNames, outletNodes, callbackNames, callbackNodes, events)
        for i, name in ipairs(outletNames) do object[name] = outletNodes[i] end
        for i, name in ipairs(callbackNames) do
            proxy:setCallback(callbackNodes[i], function(...) call(object, name, ...) end, events[i])
        end
    end
    connect(owner, reader:getOwnerOutletNames(), reader:getOwnerOutletNodes(),
        reader:getOwnerCallbackNames(), reader:getOwnerCallbackNodes(), reader:getOwnerCallbackControlEvents())

    for _, timelines in ipairs(reader:getAnimationManagersForNodes()) do   -- one for each ccbi file
        local controller = controllers[timelines:getDocumentControllerName()] or {}
        controller.timelines = timelines
        connect(controller, timelines:getDocumentOutletNames(), timelines:getDocumentOutletNodes(),
            timelines:getDocumentCallbackNames(), timelines:getDocumentCallbackNodes(),
            timelines:getDocumentCallbackControlEvents())

        for _, key in ipairs(timelines:getKeyframeCallbacks()) do
            local target, name = key:match '^(%d+):(.*)$'
            local object = target == '1' and controller or owner
            timelines:setCallFuncForLuaCallbackNamed(cc.CallFunc:create(function() call(object, name) end), key)
        end
        -- The first animation has already started, but without these callbacks. So it is started again.
        timelines:runAnimationsForSequenceIdTweenDuration(timelines:getAutoPlaySequenceId(), 0)
    end
    return root
end
