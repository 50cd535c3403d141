package app.kivo;

import android.content.Intent;

import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.uimanager.ViewManager;

import java.util.Arrays;
import java.util.Collections;
import java.util.List;

/** The app's own native modules. One lets its logic start the service of a call. */
public class CallPackage implements ReactPackage {
  @Override
  public List<NativeModule> createNativeModules(ReactApplicationContext context) {
    return Arrays.<NativeModule>asList(new CallModule(context), new SoundModule(context));
  }

  @Override
  public List<ViewManager> createViewManagers(ReactApplicationContext context) {
    return Collections.emptyList();
  }

  public static class CallModule extends ReactContextBaseJavaModule {
    CallModule(ReactApplicationContext context) {
      super(context);
    }

    @Override
    public String getName() {
      return "KivoCalls";
    }

    /** Call it again while the service runs, too: it then covers a camera that was turned on meanwhile. */
    @ReactMethod
    public void start() {
      try {
        getReactApplicationContext().startService(new Intent(getReactApplicationContext(), CallService.class));
      } catch (RuntimeException refused) {
        // From behind other apps nothing can be started: the app tries again when it is in front.
      }
    }
  }
}
